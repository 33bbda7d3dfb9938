import type {
  AccessCodeRequest,
  AccountSetupRequest,
  DobCheckRequest,
} from '../../src/app/api/portal-v2/account-activation.ts';
import type { Answer, Routes } from '../service.ts';
import { state } from '../state.ts';
import { claimsOf, sign, tokensFor } from '../tokens.ts';
import { signedInUser, triesUntilLocked } from './sign-in.ts';

const refuse = (tries: number): Answer => [401, { locked: tries >= triesUntilLocked }];

/** Begins the activation of an account with the practice's access code. */
export const accessCodeRoutes: Routes = {
  'POST /v2/oauth/access-code': ({ body }) => {
    const { code, deviceId } = body as AccessCodeRequest;
    if (!/^\d{6}$/.test(code)) return [400, 'An access code has six digits.'];
    const user = state.users.find(({ accessCode }) => accessCode === code);
    const [account] = user?.accounts ?? [];
    const tries = state.wrongCodes.get(deviceId) ?? 0;
    if (tries >= triesUntilLocked || (user && user.failedTries >= triesUntilLocked)) return refuse(triesUntilLocked);
    if (user && account) {
      const token = sign({ ...claimsOf(user, account), scope: 'DateOfBirthScopeRequirement' });
      return [200, { token, refreshToken: '' }];
    }
    state.wrongCodes.set(deviceId, tries + 1);
    return tries + 1 < triesUntilLocked ? [404] : refuse(triesUntilLocked);
  },
};

export const activationRoutes: Routes = {
  'POST /v2/oauth/{patientUid}/dob': ({ path, body, claims }) => {
    const { birthDate } = body as DobCheckRequest;
    const user = signedInUser(claims);
    const [account] = user?.accounts ?? [];
    if (!user?.accessCode || !account) return [404];
    if (Number.isNaN(Date.parse(birthDate))) return [400, 'This is no date.'];
    if (birthDate !== birthDateOf(path['patientUid'])) user.failedTries += 1;
    else if (user.failedTries < triesUntilLocked) return [200, tokensFor(user, account)];
    return refuse(user.failedTries);
  },

  'POST /v2/patients/{patientUid}/accounts': ({ path, body, claims }) => {
    const { password, confirmPassword, birthDate } = body as AccountSetupRequest;
    const user = signedInUser(claims);
    if (!user?.accessCode) return [404];
    if (state.users.some((other) => other !== user && other.email === user.email)) {
      return [400, { errors: [{ errorMessage: 'Email is already in use.' }] }];
    }
    const isComplete = user.isEmailVerified && password && password === confirmPassword;
    if (!isComplete || birthDate !== birthDateOf(path['patientUid'])) return [400, 'The account is not complete.'];
    Object.assign(user, { password, failedTries: 0 });
    delete user.accessCode;
    return [200];
  },
};

const birthDateOf = (patientUid = '') => state.patients[patientUid]?.personalDetails?.birthDate;
