/** The role in which somebody signs in. Screens choose their words by it. */
export const Persona = {
  Patient: 'patient',
  Guardian: 'guardian',
  Guarantor: 'guarantor',
  GuardianLimited: 'guardianLimited',
} as const;
export type Persona = (typeof Persona)[keyof typeof Persona];

export const AccessLevel = {
  FullAccess: 'FullAccess',
  LimitedAccess: 'LimitedAccess',
  NA: 'N/A',
  Default: 'Default',
} as const;
export type AccessLevel = (typeof AccessLevel)[keyof typeof AccessLevel];

/** Whether somebody only pays for or accompanies a patient, or has no access any more. */
export function hasLimitedAccess(level: AccessLevel | null): boolean {
  return level === AccessLevel.LimitedAccess || level === AccessLevel.NA;
}

/** The kinds of portal user in an access token. Never stored or sent. */
export const UserType = { Patient: 'Patient', Guardian: 'Guardian', Guarantor: 'Guarantor' } as const;
export type UserType = (typeof UserType)[keyof typeof UserType];
