import type { SkippedOnboardingQuestions } from '../../src/app/api/portal/onboarding-questions.ts';
import type { PatientDemographics } from '../../src/app/api/portal/patient-demographics.ts';
import type { OnboardingCompleteRequest } from '../../src/app/api/portal-v2/portal-account.ts';
import type { Routes } from '../service.ts';
import { state } from '../state.ts';
import { signedInUser } from './sign-in.ts';

/** Says which questions onboarding leaves out, and ends it. */
export const onboardingRoutes: Routes = {
  'GET /v1/patients/{patientUid}/onboarding-questions/skipped': ({ path: { patientUid = '' } }) => [
    200,
    answeredBy(state.patients[patientUid] ?? {}, (state.billing[patientUid]?.cards.length ?? 0) > 0),
  ],

  'POST /v2/patients/{patientUid}/onboarding-complete': ({ path, body, claims }) => {
    if (!(body as OnboardingCompleteRequest).recaptchaToken) return [400, { errorMessage: 'The token is missing.' }];
    const account = signedInUser(claims)?.accounts.find(({ patientUid }) => patientUid === path['patientUid']);
    if (!account) return [404];
    account.isCompletedOnboarding = true;
    return [204];
  },
};

/** The questions that the record answers already. */
function answeredBy(record: PatientDemographics, hasCard: boolean): SkippedOnboardingQuestions {
  const {
    personalDetails = {},
    addresses = [],
    telecoms = [],
    preferences,
    emergencyContact,
    insurances = [],
  } = record;
  const { ssn, sex, genderIdentity, maritalStatus, ethnicity, preferredLanguage, educationLevel } = personalDetails;
  const answers = {
    SSN: ssn,
    Sex: sex,
    GenderIdentity: genderIdentity,
    MaritalStatus: maritalStatus,
    Races: personalDetails.races?.some(({ isChecked }) => isChecked),
    Ethnicity: ethnicity,
    PreferredLanguage: preferredLanguage,
    EducationLevel: educationLevel,
  };
  const names = Object.keys(answers) as (keyof typeof answers)[];
  return {
    personalDetails: { skippedQuestions: names.filter((name) => answers[name]) },
    emergencyContact: { skippedQuestions: emergencyContact?.name ? ['EmergencyContact'] : [] },
    addresses: { isSkipped: addresses.length > 0 },
    telecoms: { isSkipped: telecoms.length > 0 },
    preferences: { isSkipped: Boolean(preferences?.confidentialCommunication) },
    insurances: { isSkipped: insurances.length > 0 },
    paymentCards: { isSkipped: hasCard },
  };
}
