/*
 * Runs the real filter over the real step table and checks which steps remain and how many
 * questions each one asks. Every row of the table describes a situation by what differs from a
 * patient with full access and a known birth date. A helper turns it into storage, settings, a
 * flag and an answer from the questions API, then writes each resulting step as its name and
 * count, such as "INSURANCE 1". The expected lists are derived from the full one, so a row shows
 * just the change.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of } from 'rxjs';
import type { SkippedOnboardingQuestions } from '../../../api/portal/onboarding-questions';
import { PortalOnboardingQuestionsApi } from '../../../api/portal/portal-onboarding-questions-api';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { PatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import type { AccessLevel, Persona } from '../../../core/token/persona';
import { OnboardingStepFilterService } from './onboarding-step-filter-service';

/**
 * What is left out takes the default in stepsFor.
 */
interface Situation {
  readonly persona?: Persona;
  readonly access?: AccessLevel;
  /**
   * Spread last into the settings, so it can also override the switch that is derived from the
   * answers.
   */
  readonly practice?: Partial<PracticeConfigurationDto>;
  /**
   * Its presence also turns on skipPreviouslyCompletedFields: an empty object means that the
   * practice was asked and nothing was answered, undefined that it isn't asked.
   */
  readonly answered?: SkippedOnboardingQuestions;
  readonly birthDate?: string;
  readonly isPreferredMethodRemoved?: boolean;
}

const ask = vi.fn<() => Observable<SkippedOnboardingQuestions>>();

async function stepsFor(situation: Situation): Promise<string[]> {
  const { persona = 'patient', access = 'FullAccess', practice, answered = {}, birthDate = '1990-04-12' } = situation;
  fillStorage({ sub: 'patient-1' }, [StorageHelper.onboardingDataKey, { personalDetails: { birthDate } }]);
  // The mock is shared by all rows. Without the reset, the number of calls would add up from row
  // to row.
  ask.mockReset().mockReturnValue(of(answered));
  // Looks at the situation itself, because the local answered has already become an empty object
  // by default.
  const skipPreviouslyCompletedFields = situation.answered !== undefined;
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  TestBed.configureTestingModule({
    providers: [
      provide(PracticeConfigService, {
        practiceConfigCache$: () => of({ skipPreviouslyCompletedFields, ...practice }),
      }),
      provide(PatientPortalFeatureFlagService, {
        isConfidentialCommsPrefRemovalEnabled: () => of(situation.isPreferredMethodRemoved ?? false),
      }),
      provide(PortalOnboardingQuestionsApi, { v1PatientsPatientUidOnboardingQuestionsSkippedGet: ask }),
    ],
  });
  const service = TestBed.inject(OnboardingStepFilterService);
  const steps = await service.getActiveOnboardingSteps(persona, access);
  return steps.map((step) => `${step.name} ${String(service.countStepQuestions(step))}`);
}

/**
 * The birthday isn't among the 7 personal questions, as the default birth date is known. The
 * thank-you step is added in the assertion.
 */
const everything = [
  'PERSONAL_DETAILS 7',
  'EMAIL_ADDRESSES 1',
  'CONTACT_INFORMATION 4',
  'INSURANCE 1',
  'CREDIT_CARD_INFO 1',
];
const payment = ['INSURANCE 1', 'CREDIT_CARD_INFO 1'];
/**
 * Exchanges steps with the same name and keeps their order. A name that isn't in the full list
 * changes nothing.
 */
const but = (...changed: string[]) =>
  everything.flatMap((step) => changed.find((other) => other.split(' ')[0] === step.split(' ')[0]) ?? step);
const without = (...names: string[]) => everything.filter((step) => !names.includes(step.split(' ')[0] ?? ''));
/**
 * The intersection with {} takes null and undefined out of the type, which a rest parameter needs
 * to be an array.
 */
const personal = (
  ...skippedQuestions: NonNullable<SkippedOnboardingQuestions['personalDetails']>['skippedQuestions'] & {}
) => ({
  personalDetails: { skippedQuestions },
});

// A page disappears when all its questions are answered: race alone leaves 7 personal questions,
// race with ethnicity 6. The eight personal details cover six pages, so 7 becomes 1. In the last
// row all four contact pages go, and with a count of 0 the whole step.
it.each<[string, Situation, string[]]>([
  ['a patient', {}, everything],
  ['a patient whose birth date isn’t known', { birthDate: '0001-01-01' }, but('PERSONAL_DETAILS 8')],
  ['a patient whose unknown birth date has a time', { birthDate: '0001-01-01T00:00:00' }, but('PERSONAL_DETAILS 8')],
  ['a guardian with full access', { persona: 'guardian' }, everything],
  ['a guardian with limited access', { persona: 'guardian', access: 'LimitedAccess' }, payment],
  ['a guardian stored as limited', { persona: 'guardianLimited' }, payment],
  ['somebody who only pays', { persona: 'guarantor' }, payment],
  ['a practice without auto-charge', { practice: { hasAutoCC: false } }, without('CREDIT_CARD_INFO')],
  ['a practice without online payment', { practice: { showOnlineBillPay: false } }, without('CREDIT_CARD_INFO')],
  ['a practice without billing', { practice: { hasBilling: false } }, without('CREDIT_CARD_INFO')],
  ['no confidential way', { isPreferredMethodRemoved: true }, but('CONTACT_INFORMATION 3')],
  ['nothing answered yet', { answered: {} }, everything],
  ['one of race and ethnicity', { answered: personal('Races') }, everything],
  ['both of them', { answered: personal('Races', 'Ethnicity') }, but('PERSONAL_DETAILS 6')],
  ['sex, where identity isn’t asked', { answered: personal('Sex') }, but('PERSONAL_DETAILS 6')],
  [
    'sex, where identity is asked',
    { answered: personal('Sex'), practice: { includePronounsAndGenderIdentity: true } },
    everything,
  ],
  [
    'every personal detail',
    {
      answered: personal(
        'SSN',
        'Sex',
        'GenderIdentity',
        'MaritalStatus',
        'Races',
        'Ethnicity',
        'PreferredLanguage',
        'EducationLevel',
      ),
    },
    but('PERSONAL_DETAILS 1'),
  ],
  [
    'contacts, insurance and card',
    {
      answered: {
        addresses: { isSkipped: true },
        telecoms: { isSkipped: true },
        preferences: { isSkipped: true },
        emergencyContact: { skippedQuestions: ['EmergencyContact'] },
        insurances: { isSkipped: true },
        paymentCards: { isSkipped: true },
      },
    },
    ['PERSONAL_DETAILS 7', 'EMAIL_ADDRESSES 1'],
  ],
])('asks in each step what is still open: %s', async (_who, situation, expected) => {
  // The thank-you step stays in every situation although it counts no questions.
  await expect(stepsFor(situation)).resolves.toEqual([...expected, 'THANK_YOU 0']);
  // An empty object is truthy, so "nothing answered yet" still expects one request.
  expect(ask).toHaveBeenCalledTimes(situation.answered ? 1 : 0);
});
