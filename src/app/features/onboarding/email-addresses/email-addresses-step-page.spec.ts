import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, of, Subject } from 'rxjs';
import type { PatientEmail } from '../../../api/portal/patient-demographics';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { Persona } from '../../../core/token/persona';
import { OnboardingService } from '../engine/onboarding-service';
import { EmailAddressesStepPage } from './email-addresses-step-page';

const home: PatientEmail = { type: 'Home', emailAddress: 'home@example.com' };
const portal = (emailAddress: string): PatientEmail => ({ type: 'Portal', emailAddress });
const [own, patients] = [portal('own@example.com'), portal('patient@example.com')];

it.each([
  ['a patient sends their own address', Persona.Patient, [patients, home], [own, home]],
  ['a guardian leaves the patient’s as it is', Persona.Guardian, [patients, home], [patients, home]],
  ['a guardian adds none where there was none', Persona.Guardian, [home], [home]],
])('to sign in with, %s', async (_what, persona, emails, sent) => {
  const onNextTapped = new Subject<void>();
  const update = vi.fn();
  const onboarding = {
    patient: { emails },
    patientChanged: of({ emails }),
    translationPersonaChanges: of(persona),
    onNextTapped,
    onBackTapped: NEVER,
    left$: NEVER,
    isSaving: signal(false),
    withDraft: (patient: unknown) => patient,
    updateDisabled: vi.fn(),
    update,
    submitPartialPatientDemographics: () => NEVER,
  };
  fillStorage({}, [StorageHelper.portalUserEmailKey, own.emailAddress], [StorageHelper.isEmailVerifiedKey, true]);
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: OnboardingService, useValue: onboarding }],
  });
  TestBed.overrideComponent(EmailAddressesStepPage, { set: { template: '', imports: [] } });
  const page = TestBed.createComponent(EmailAddressesStepPage);
  await page.whenStable();
  page.componentInstance.ionViewWillEnter();
  onNextTapped.next();
  expect(update).toHaveBeenCalledExactlyOnceWith({ emails: sent });
});
