import { createHmac, randomUUID } from 'node:crypto';
import type { UserApiToken } from '../src/app/api/portal/sign-in.ts';
import type { Account, PortalUser } from './people.ts';
import type { Claims } from './service.ts';
import { state } from './state.ts';

const secret = 'sandbox';
const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text: string) => createHmac('sha256', secret).update(text).digest('base64url');

export function sign(claims: Claims): string {
  const now = Date.now() / 1000;
  const text = `${encode({ alg: 'HS256' })}.${encode({ iat: now, exp: Math.floor(now) + 3600, ...claims })}`;
  return `${text}.${signature(text)}`;
}

/** The claims of a token, if it is valid. */
export function verify(token: string): Claims | undefined {
  const [text, signed] = [token.slice(0, token.lastIndexOf('.')), token.slice(token.lastIndexOf('.') + 1)];
  if (!text || signature(text) !== signed) return undefined;
  const claims = JSON.parse(Buffer.from(text.split('.')[1] ?? '', 'base64url').toString()) as Claims;
  const isValid = Number(claims['exp']) * 1000 > Date.now() && Number(claims['iat']) * 1000 >= state.tokensValidFrom;
  return isValid ? claims : undefined;
}

export function claimsOf(user: PortalUser, account: Account): Claims {
  return {
    sub: account.patientUid,
    ptnrid: account.patientRid,
    ClientCustomClaim: account.clientId,
    PortalUserCustomClaim: user.userId,
    GlobalPortalUserUidCustomClaim: `portal-user-${String(user.userId)}`,
    PortalUserEmailCustomClaim: user.accessCode && !user.isEmailVerified ? undefined : user.email,
    email: user.email,
    name: account.preferredName ?? account.firstName,
    given_name: account.firstName,
    family_name: account.lastName,
    scope: user.accessCode && 'AccountSetupScopeRequirement',
    AccessLevelCustomClaim: account.accessLevel,
    AssociatedPatientRoleIdCustomClaim: account.role?.id,
    UserPatientTypeCustomClaim: account.role?.type,
    'http://schemas.microsoft.com/ws/2008/06/identity/claims/role': ['Telehealth', 'Billing', 'Messaging'],
  };
}

/** New tokens. The refresh token works once. */
export function tokensFor(user: PortalUser, account: Account): UserApiToken {
  const refreshToken = sign({
    jti: randomUUID(),
    sub: account.patientUid,
    exp: Math.floor(Date.now() / 1000) + 30 * 86_400,
  });
  state.refreshTokens.set(refreshToken, { user, account });
  return { token: sign(claimsOf(user, account)), refreshToken };
}
