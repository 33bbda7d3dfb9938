import { randomUUID } from 'node:crypto';
import type { PatientPortalInfoDto, ResetPasswordTokenRequest } from '../../src/app/api/portal/sign-in.ts';
import type {
  ChangePasswordRequest,
  NewPasswordRequest,
  PasswordResetRequest,
} from '../../src/app/api/portal/user-password.ts';
import type { PortalUser } from '../people.ts';
import type { Routes } from '../service.ts';
import { state } from '../state.ts';
import { tokensFor } from '../tokens.ts';
import { signedInUser, userOf } from './sign-in.ts';

const routeOf = (clientId: number) => state.practices[clientId]?.portalUrl?.split('/').at(-1) ?? '';

export const forgottenPasswordRoutes: Routes = {
  'POST /v1/users/password-reset': ({ body, headers }) => {
    const { userName, email, recaptchaToken } = body as PasswordResetRequest;
    const user = userOf(email);
    const [account] = user?.accounts ?? [];
    // The user name is the email address here, or the part of it before the "@".
    const isNamed = [email, email.split('@')[0]].includes(userName.trim());
    if (!user || !account || !isNamed || !recaptchaToken) return [400];
    const key = randomUUID();
    state.resetKeys.set(key, user);
    const route = routeOf(account.clientId);
    const app = headers.origin ?? '';
    state.mails.push({
      to: email,
      subject: 'Choose a new password',
      text: 'This link lets you choose a new password. It works once.',
      links: { phone: `${app}/zuna/${route}/reset-password/${key}`, browser: `${app}/reset-password/${route}/${key}` },
    });
    return [200];
  },

  'GET /v1/oauth/get-patient-portal': ({ query }) => {
    const practice = Object.entries(state.practices).find(([id]) => routeOf(Number(id)) === query.get('practiceRoute'));
    if (!practice) return [404];
    const answer: PatientPortalInfoDto = { homeHeader: practice[1].practiceName };
    return [200, answer];
  },

  // The key works until its owner has chosen a new password.
  'POST /v1/oauth/reset-password-token': ({ body }) => {
    const { key, routeName } = body as ResetPasswordTokenRequest;
    const user = state.resetKeys.get(key);
    const account = user?.accounts.find(({ clientId }) => routeOf(clientId) === routeName);
    return user && account ? [200, tokensFor(user, account)] : [401, { locked: false }];
  },
};

export const passwordRoutes: Routes = {
  'PUT /v1/users/{userId}/password-reset': ({ body, claims }) => {
    const user = signedInUser(claims);
    const keys = [...state.resetKeys].filter(([, owner]) => owner === user).map(([key]) => key);
    if (!user || keys.length === 0) return [403];
    for (const key of keys) state.resetKeys.delete(key);
    setPassword(user, (body as NewPasswordRequest).password);
    return [204];
  },

  'PUT /v1/users/{userId}/password': ({ body, claims }) => {
    const { newPassword, confirmPassword } = body as ChangePasswordRequest;
    const user = signedInUser(claims);
    if (!user || newPassword !== confirmPassword) return [400, 'The passwords differ.'];
    setPassword(user, newPassword);
    return [204];
  },
};

function setPassword(user: PortalUser, password: string): void {
  Object.assign(user, { password, failedTries: 0 });
}
