import { randomUUID } from 'node:crypto';
import type {
  EmailLoginTokenRequest,
  LoginResultDto,
  PatientAccountSummary,
  PreLoginDto,
  RefreshTokenRequest,
  SelectAccountRequest,
} from '../../src/app/api/portal/sign-in.ts';
import type { Account, PortalUser } from '../people.ts';
import type { Answer, Routes } from '../service.ts';
import { state } from '../state.ts';
import { tokensFor } from '../tokens.ts';

export const triesUntilLocked = 5;

/** Requests that return a token, and so don't need one. */
export const signInRoutes: Routes = {
  'POST /v1/oauth/get-token-from-username-password': ({ body }) => {
    const { email, password } = body as PreLoginDto;
    const user = userOf(email);
    if (!user) return [401, { locked: false }];
    if (user.password !== password) user.failedTries += 1;
    const locked = user.failedTries >= triesUntilLocked;
    if (locked || user.password !== password) return [401, { locked }];
    user.failedTries = 0;
    return signedIn(user);
  },

  // Doesn't tell whether anybody has this address.
  'POST /v1/oauth/send-email-login-token': ({ body, headers }) => {
    const { email } = body as EmailLoginTokenRequest;
    const user = userOf(email);
    if (user) {
      const key = randomUUID();
      state.linkKeys.set(key, user);
      const path = `/login/authorize?key=${key}`;
      const app = headers.origin ?? '';
      state.mails.push({
        to: email,
        subject: 'Your sign-in link',
        text: 'This link signs you in. It works once.',
        links: { phone: `${app}/zuna${path}`, browser: app + path },
      });
    }
    return [200];
  },

  'POST /v1/oauth/get-token-from-password-key': ({ query }) => {
    const key = query.get('key') ?? '';
    const user = state.linkKeys.get(key);
    state.linkKeys.delete(key);
    return user ? signedIn(user) : [401, { locked: false }];
  },

  'PUT /v1/oauth': ({ body }) => {
    const { refreshToken } = body as RefreshTokenRequest;
    const session = state.refreshTokens.get(refreshToken);
    state.refreshTokens.delete(refreshToken);
    return session ? [200, tokensFor(session.user, session.account)] : [401, { locked: false }];
  },
};

export const accountRoutes: Routes = {
  'POST /v1/oauth/select-account': ({ body, claims }) => {
    const { patientUid } = body as SelectAccountRequest;
    const user = signedInUser(claims);
    const account = user?.accounts.find((one) => one.patientUid === patientUid);
    return user && account && account.accessLevel !== '0' ? [200, tokensFor(user, account)] : [403];
  },

  'GET /v2/patients/{patientUid}/patient-accounts': ({ claims }) => [
    200,
    signedInUser(claims)?.accounts.map(summaryOf) ?? [],
  ],

  'GET /v2/patients/{patientUid}/portal-account': ({ claims }) => {
    const user = signedInUser(claims);
    const account = user?.accounts.find(({ patientUid }) => patientUid === claims['sub']);
    return user && account
      ? [
          200,
          {
            email: user.email,
            isEmailVerified: user.isEmailVerified,
            isCompletedOnboarding: account.isCompletedOnboarding,
          },
        ]
      : [404];
  },

  'GET /v1/users/{userId}/terms-of-uses': ({ claims, headers }) => [
    200,
    {
      uid: state.termsUid,
      contentLink: `http://${String(headers.host)}/terms`,
      isConfirmed: signedInUser(claims)?.acceptedTerms === state.termsUid,
    },
  ],

  'POST /v1/users/{userId}/terms-of-uses': ({ body, claims }) => {
    const user = signedInUser(claims);
    if (user) user.acceptedTerms = (body as { termsOfUseUid: string }).termsOfUseUid;
    return [204];
  },
};

export const userOf = (email = ''): PortalUser | undefined =>
  state.users.find((user) => !user.accessCode && user.email === email.trim().toLowerCase());

export const signedInUser = (claims: Readonly<Record<string, unknown>>): PortalUser | undefined =>
  state.users.find(({ userId }) => userId === claims['PortalUserCustomClaim']);

/** Opens the user's first account; if there are several, the app asks which one to use. */
function signedIn(user: PortalUser): Answer {
  const [account] = user.accounts;
  if (!account) return [401, { locked: false }];
  const result: LoginResultDto = {
    portalEmail: user.email,
    userApiToken: tokensFor(user, account),
    patientAccounts: user.accounts.map(summaryOf),
  };
  return [200, result];
}

const summaryOf = (account: Account): PatientAccountSummary => ({
  patientUid: account.patientUid,
  firstName: account.firstName,
  lastName: account.lastName,
  preferredName: account.preferredName ?? null,
  clientId: account.clientId,
  practiceName: state.practices[account.clientId]?.practiceName ?? '',
  associatedPatientRoleId: account.role?.id ?? null,
  accessExpirationDate: account.accessExpirationDate ?? null,
});
