import { randomInt } from 'node:crypto';
import type { EmailVerificationRequest } from '../../src/app/api/portal-v2/portal-account.ts';
import type { Routes } from '../service.ts';
import { copied, state } from '../state.ts';
import { claimsOf, sign } from '../tokens.ts';
import { signedInUser, userOf } from './sign-in.ts';

const codeLifeMs = 10 * 60_000;

/** A patient's own record, and what the practice offers. */
export const patientRoutes: Routes = {
  'GET /v2/patients/{patientUid}': ({ path }) => [200, copied().patients[path['patientUid'] ?? '']],

  'GET /v1/patients/{patientUid}/practice-configurations': ({ claims }) => [
    200,
    state.practices[Number(claims['ClientCustomClaim'])],
  ],

  'GET /v1/patients/{patientUid}/config-items/geography': ({ query }) => [
    200,
    {
      CA: 'California',
      NY: 'New York',
      TX: 'Texas',
      WA: 'Washington',
      ...(query.get('usOnly') === 'true' ? {} : { BC: 'British Columbia', ON: 'Ontario' }),
    },
  ],

  'POST /v1/patients/{patientUid}/portal-verifications-email': ({ body, claims }) => {
    const { email } = body as { email: string };
    const owner = userOf(email);
    if (owner && owner !== signedInUser(claims)) return [400, 'This e-mail address belongs to another account.'];
    const code = String(randomInt(100_000, 1_000_000));
    state.emailCodes.push({ email, code, expires: Date.now() + codeLifeMs });
    state.mails.push({ to: email, subject: 'Your verification code', text: code });
    return [204];
  },

  'POST /v2/patients/{patientUid}/email-verifications': ({ body, claims }) => {
    const { email, code } = body as EmailVerificationRequest;
    const known = state.emailCodes.find((one) => one.email === email && one.code === code);
    const user = signedInUser(claims);
    const account = user?.accounts.find(({ patientUid }) => patientUid === claims['sub']);
    if (!known || !user || !account) return [404];
    if (known.expires < Date.now()) return [400, 'This code has expired. Please ask for a new one.'];
    Object.assign(user, { email, isEmailVerified: true });
    return [200, { token: sign(claimsOf(user, account)) }];
  },
};
