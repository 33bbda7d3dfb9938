/*
 * Runs the real OnboardingService against filled storage, a navigation that only records
 * addresses, and a filter that hands over the whole step table. The start helper brings the
 * service to a saved step in the order that it needs: reset, record, steps, opening page. The
 * tests then move about and compare the address with the step in storage, which must agree after a
 * skip, a jump, a way back or a failed page. The later tests follow the answers: how they are
 * merged into the record, and how long a draft lives.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { RecaptchaTokens } from '../../../core/session/recaptcha-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { PortalCardPaymentService } from '../../billing/cards/portal-card-payment-service';
import { OnboardingService } from './onboarding-service';
import { OnboardingStepFilterService } from './onboarding-step-filter-service';
import { type OnboardingStep, OnboardingStepTable } from './onboarding-step-table';

const record: PatientDemographics = {
  personalDetails: { firstName: 'Maya', lastName: 'Tran', suffix: null },
  emails: [{ type: 'Home', emailAddress: 'maya@example.com' }],
};

const { onboardingDataKey, onboardingStepKey } = StorageHelper;

/**
 * The step is the saved place, counted from 0, while the table's order counts from 1. The service
 * opens the first step whose order is greater, so start(1) leads to order 2, the email addresses.
 */
async function start(step = 0) {
  const storage = fillStorage({}, [onboardingDataKey, record], [onboardingStepKey, step]);
  const navigateRoot = vi.fn<(address: string) => Promise<boolean>>().mockResolvedValue(true);
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  TestBed.configureTestingModule({
    providers: [
      OnboardingService,
      provide(NavController, { navigateRoot }),
      provide(OnboardingStepFilterService, {
        getActiveOnboardingSteps: () => Promise.resolve(OnboardingStepTable),
        // Leaves out the introduction at index 0, so the count is also the index of the last
        // question. With two pages it gives 1, and "Next" on index 1 enters the next step.
        countStepQuestions: ({ questions }: OnboardingStep) => questions.length - 1,
      }),
      ...[PracticeConfigService, PatientDetailsService, RecaptchaTokens, PortalCardPaymentService].map((service) =>
        provide(service, {}),
      ),
    ],
  });
  const service = TestBed.inject(OnboardingService);
  service.init();
  // Has to follow init, which sets the patient to null, and come before the setup, which throws
  // without a patient.
  await service.loadPatient();
  await service.setupOnboardingSteps('patient', 'FullAccess');
  await service.startAtSavedStep();
  // Reads the last address that was asked for, even if that page failed to load.
  return { service, storage, navigateRoot, at: () => navigateRoot.mock.lastCall?.[0].replace('/onboarding/', '') };
}

it('leads through a step, and keeps on the phone only which step it is', async () => {
  const { service, storage, at } = await start(1);
  const visited = [at()];
  for (let taps = 0; taps < 2; taps++) {
    await service.navigate();
    visited.push(at());
  }
  expect(visited).toEqual(['email-addresses/next-up', 'email-addresses/details', 'contact-information/next-up']);
  expect(storage.read(onboardingStepKey)).toBe(2);

  // Both taps stay within the step, from question 0 to 2. Storage is written when a step is
  // entered, so it still holds 2.
  await service.navigate();
  await service.navigate();
  expect([at(), storage.read(onboardingStepKey)]).toEqual(['contact-information/phone-number', 2]);
  // One tap more than there are questions to go back: 2, 1, 0, and 0 again. "Back" never leaves
  // the step.
  for (let taps = 0; taps < 3; taps++) await service.navigate('back');
  expect(at()).toBe('contact-information/next-up');
});

it('skips a step, jumps to the end, and comes back to the question before', async () => {
  const { service, storage, at } = await start(2);
  await service.navigate('next', true);
  await service.navigate();
  // The jump notes step 3, question 1 as the previous position, and the way back below returns to
  // exactly that question instead of the introduction.
  await service.navigateToStep('THANK_YOU');
  expect([at(), storage.read(onboardingStepKey)]).toEqual(['thank-you/all-done', 5]);
  await service.backToPreviousStep();
  expect([at(), storage.read(onboardingStepKey)]).toEqual(['insurance/details', 3]);
});

it('stays in the open question when the next page can’t be loaded', async () => {
  const { service, storage, navigateRoot, at } = await start(3);
  await service.navigate();
  // Must come after the navigation, because each move resets isAnswering.
  service.isAnswering = () => true;
  for (const move of [() => service.navigate('next', true), () => service.navigateToStep('THANK_YOU')]) {
    // Rejects a single call, so each pass needs its own, and the last navigation below succeeds
    // again.
    navigateRoot.mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
    await expect(move()).rejects.toThrow(TypeError);
    // Compares the service's own address, since at() would give the page that failed. The position
    // is restored through enterStep, which also writes the 3 back to storage.
    expect([service.address, storage.read(onboardingStepKey)]).toEqual(['/onboarding/insurance/details', 3]);
    expect(service.hasAnswer()).toBe(true);
  }
  // Had the failed jump left its position behind, this tap wouldn't lead from insurance to the
  // card.
  await service.navigate();
  expect(at()).toBe('credit-card-info/next-up');
});

it('comes back to the step that was reached, even when steps are left out by now', async () => {
  const { service, at } = await start(2);
  await service.navigate('next', true);
  const filter = vi.spyOn(TestBed.inject(OnboardingStepFilterService), 'getActiveOnboardingSteps');
  for (const [leftOut, reached] of [
    [2, 'insurance/next-up'],
    [4, 'credit-card-info/next-up'],
  ] as const) {
    // The saved place is 3 in both passes, as opening a saved step writes nothing. Without the
    // first two steps, order 4 is found at index 1; without the first four, order 5 at index 0.
    filter.mockResolvedValue(OnboardingStepTable.slice(leftOut));
    await service.setupOnboardingSteps('patient', 'FullAccess');
    await service.startAtSavedStep();
    expect(at()).toBe(reached);
  }
});

it('begins again when the saved step no longer exists', async () => {
  // No order is greater than 6, so findIndex gives -1, which the service raises to 0.
  const { at } = await start(6);
  expect(at()).toBe('personal-details/tell-us-about-yourself');
});

it('lays personal details over the record one by one, every other part whole', async () => {
  const { service, storage } = await start();
  service.update({ personalDetails: { lastName: null, ssn: '123-45-6789' }, emails: [] });
  // The null last name is gone, and so is the suffix that was null in the record: toEqual
  // overlooks undefined, but not null. The empty list replaces the old emails.
  expect(service.patient).toEqual({ personalDetails: { firstName: 'Maya', ssn: '123-45-6789' }, emails: [] });
  expect(storage.read(onboardingDataKey)).toEqual(service.patient);
});

it('keeps what was being typed for the patient’s return, until it is sent or somebody else begins', async () => {
  const { service, storage } = await start();
  const draft = { personalDetails: { lastName: 'Ng' } };
  // Drafts are filed under the question's address, so it is taken before the move changes it.
  const { address } = service;
  const shown = () => service.withDraft(record, address).personalDetails?.lastName;
  service.keepDraft(draft);
  await service.navigate();
  expect([shown(), service.withDraft(record, service.address)]).toEqual(['Ng', record]);
  expect([service.patient, storage.read(onboardingDataKey)]).toEqual([record, record]);

  // An update drops the draft of the open question, so the patient has to be back on that page
  // first.
  await service.navigate('back');
  service.update({ personalDetails: { lastName: 'Li' } });
  // The draft is laid over the constant record, not over the updated patient. "Tran" therefore
  // shows that no draft is left.
  expect(shown()).toBe('Tran');

  service.keepDraft(draft);
  service.init();
  expect(shown()).toBe('Tran');
});

it('doesn’t begin without a record, and knows nothing of the patient before', async () => {
  const { service } = await start();
  await service.navigate();
  service.init();
  // Storage still holds the record, but init doesn't read it. The patient stays null until
  // loadPatient runs, and the setup refuses to begin.
  expect([service.patient, service.previousStep, service.address]).toEqual([null, undefined, '/onboarding']);
  await expect(service.setupOnboardingSteps('patient', 'FullAccess')).rejects.toThrow('No patient data Found.');
});
