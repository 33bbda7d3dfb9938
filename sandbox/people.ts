import { RaceTypeEnum } from '../src/app/api/portal/demographics-enums.ts';
import type { PatientDemographics } from '../src/app/api/portal/patient-demographics.ts';
import type { PracticeConfigurationDto } from '../src/app/api/portal/practice-configuration.ts';
import { fullRecord } from './portal/full-record.ts';

export const firstTerms = 'terms-1';

/** Somebody who can sign in. */
export interface PortalUser {
  readonly userId: number;
  email: string;
  password: string;
  /** What this person is in the sandbox for. */
  readonly about: string;
  isEmailVerified: boolean;
  /** The uid of the terms of use that this person last accepted. */
  acceptedTerms: string;
  failedTries: number;
  /** Opens a new patient's account, which has no password until then. */
  accessCode?: string;
  readonly accounts: Account[];
}

/** A portal user's access to one patient's record. */
export interface Account {
  readonly patientUid: string;
  readonly patientRid: number;
  readonly clientId: number;
  readonly firstName: string;
  readonly lastName: string;
  readonly preferredName?: string;
  /** "0" none, "1" limited, "2" full. */
  readonly accessLevel: '0' | '1' | '2';
  /** Only for somebody who acts for the patient: "1" as guardian, "2" as guarantor. */
  readonly role?: { readonly id: string; readonly type: '1' | '2' };
  readonly accessExpirationDate?: string;
  isCompletedOnboarding: boolean;
}

const account = (patientRid: number, firstName: string, lastName: string, more: Partial<Account> = {}): Account => ({
  patientUid: `patient-${String(patientRid)}`,
  patientRid,
  clientId: 7,
  firstName,
  lastName,
  accessLevel: '2',
  isCompletedOnboarding: true,
  ...more,
});

const user = (
  userId: number,
  name: string,
  about: string,
  accounts: Account[],
  more: Partial<PortalUser> = {},
): PortalUser => ({
  userId,
  email: `${name}@example.com`,
  password: name,
  about,
  isEmailVerified: true,
  acceptedTerms: firstTerms,
  failedTries: 0,
  accounts,
  ...more,
});

const newcomer = (userId: number, name: string, accessCode: string, account: Account): PortalUser =>
  user(userId, name, `no account yet: access code ${accessCode}, born on April 12, 1990`, [account], {
    password: '',
    isEmailVerified: false,
    acceptedTerms: '',
    accessCode,
  });

export const newUsers = (): PortalUser[] => [
  user(1, 'maya', 'a patient', [account(1001, 'Maya', 'Tran')]),
  user(2, 'sam', 'two practices under one e-mail', [
    account(1002, 'Samuel', 'Ortiz', { preferredName: 'Sam' }),
    account(1003, 'Samuel', 'Ortiz', { clientId: 8 }),
  ]),
  user(3, 'grace', 'a guardian with limited access', [
    account(1004, 'Noah', 'Kim', { accessLevel: '1', role: { id: 'role-4', type: '1' } }),
  ]),
  user(4, 'frank', 'pays for somebody else', [
    account(1005, 'Lena', 'Weber', { accessLevel: '1', role: { id: 'role-5', type: '2' } }),
  ]),
  user(5, 'nora', 'has no access any more', [account(1006, 'Nora', 'Lund', { accessLevel: '0' })]),
  user(6, 'tom', 'new here, onboarding still to come', [
    account(1007, 'Tom', 'Baker', { isCompletedOnboarding: false }),
  ]),
  user(7, 'eva', 'hasn’t verified the e-mail', [account(1008, 'Eva', 'Rossi')], { isEmailVerified: false }),
  newcomer(8, 'ida', '123456', account(1009, 'Ida', 'Moreau', { isCompletedOnboarding: false })),
  newcomer(
    9,
    'omar',
    '654321',
    account(1010, 'Adam', 'Haddad', {
      preferredName: 'Adam Jr.',
      role: { id: 'role-9', type: '1' },
      isCompletedOnboarding: false,
    }),
  ),
  user(10, 'gina', 'a guardian with full access, onboarding still to come', [
    account(1011, 'Leo', 'Marsh', { role: { id: 'role-10', type: '1' }, isCompletedOnboarding: false }),
  ]),
  user(11, 'lars', 'a guardian with limited access, onboarding still to come', [
    account(1012, 'Mia', 'Holm', {
      accessLevel: '1',
      role: { id: 'role-11', type: '1' },
      isCompletedOnboarding: false,
    }),
  ]),
  user(12, 'paul', 'pays for somebody else, onboarding still to come', [
    account(1013, 'Ana', 'Silva', {
      accessLevel: '1',
      role: { id: 'role-12', type: '2' },
      isCompletedOnboarding: false,
    }),
  ]),
  user(13, 'zoe', 'new here, and the practice doesn’t know when she was born', [
    account(1014, 'Zoe', 'Abbott', { isCompletedOnboarding: false }),
  ]),
  user(14, 'ruth', 'a patient whose record is full', [account(1015, 'Ruth', 'Amari')]),
];

/** Patients whose birth date and races the practice doesn't know. */
const strangers = ['zoe@example.com'];
const races = Object.values(RaceTypeEnum);

const practice = (practiceName: string, route: string): PracticeConfigurationDto => ({
  practiceName,
  portalUrl: `https://www.example.com/zuna/${route}`,
  showBalances: true,
  showOnlineBillPay: true,
  autoCopayOn: true,
  allowStandalonePayments: true,
  hasBilling: true,
  enableSelfCheckIn: true,
  requirePaymentForSelfCheckIn: false,
  hasRequestAppointments: true,
  allowCanadianAddresses: false,
  allowedTelehealthProviders: -1,
});

/** By client id. */
export const newPractices = (): Record<number, PracticeConfigurationDto> => ({
  7: practice('Harbor Lane', 'harbor-lane'),
  8: practice('Juniper Clinic', 'juniper-clinic'),
});

/** By patient uid. */
export const newPatients = (users: readonly PortalUser[]): Record<string, PatientDemographics> =>
  Object.fromEntries(
    users.flatMap(({ email, accounts }) =>
      accounts.map(({ patientUid, firstName, lastName, preferredName = null }) => [
        patientUid,
        {
          patientUid,
          personalDetails: {
            firstName,
            lastName,
            preferredName,
            middleInitial: null,
            suffix: null,
            ssn: null,
            birthDate: strangers.includes(email) ? '0001-01-01T00:00:00' : '1990-04-12',
            preferredLanguage: null,
            races: strangers.includes(email) ? [] : races.map((raceType) => ({ raceType, isChecked: false })),
            ethnicity: null,
            educationLevel: null,
            maritalStatus: null,
            sex: null,
            genderIdentity: null,
            pronouns: null,
          },
          emails: [{ type: 'Portal', emailAddress: email }],
          addresses: [],
          telecoms: [],
          insurances: [],
          ...(email === 'ruth@example.com' && structuredClone(fullRecord)),
        } satisfies PatientDemographics,
      ]),
    ),
  );
