import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { of, Subject } from 'rxjs';
import { AppLogger } from '../../../core/logging/app-logger';
import { AuthService } from '../../../core/session/auth-service';
import { SignOut } from '../../../core/session/sign-out';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { BillingService } from '../../billing/billing-service';
import { OnboardingService } from '../engine/onboarding-service';
import { ProgressStepsComponent } from './progress-steps-component';

const address = '/onboarding/thank-you/all-done';

it.each([
  ['opens the app after the last step', address, ['/app/pages/dashboard']],
  ['leaves alone the page that a link has opened meanwhile', '/app/pages/billing', []],
])('%s', (_what, url, opened) => {
  vi.useFakeTimers();
  const navigateRoot = vi.fn<(address: string) => Promise<boolean>>().mockResolvedValue(true);
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  TestBed.configureTestingModule({
    providers: [
      provide(OnboardingService, {
        address,
        currentStepName: 'THANK_YOU',
        translationPersonaChanges: of('patient'),
        nextUpSteps$: of([]),
        submitPartialPatientDemographics: () => of(null),
      }),
      provide(NavController, { navigateRoot }),
      provide(Router, { url }),
      provide(SignOut, { begun$: new Subject() }),
      provide(StorageHelper, { store: () => of(null) }),
      ...[AppLogger, AuthService, BillingService].map((service) => provide(service, {})),
    ],
  });
  TestBed.runInInjectionContext(() => new ProgressStepsComponent()).ionViewWillEnter();
  vi.advanceTimersByTime(10_000);
  expect(navigateRoot.mock.calls.flat()).toEqual(opened);
  vi.useRealTimers();
});
