/** For whom the signed-in person acts; screens choose their words by it. */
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

/** Who only pays or accompanies a patient, or may do nothing any more. */
export function hasLimitedAccess(level: AccessLevel | null): boolean {
  return level === AccessLevel.LimitedAccess || level === AccessLevel.NA;
}

/** The kind of portal user that an access token describes; never stored or sent. */
export const UserType = { Patient: 'Patient', Guardian: 'Guardian', Guarantor: 'Guarantor' } as const;
export type UserType = (typeof UserType)[keyof typeof UserType];
