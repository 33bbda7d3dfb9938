/*
 * Checks when the thank you opens the app, by creating the component without its template and
 * moving fake time forward. The cases differ in left$: it stays silent, or it emits after one
 * second and so ends the wait of three.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER, of, timer } from 'rxjs';
import { AppLogger } from '../../../core/logging/app-logger';
import { AuthService } from '../../../core/session/auth-service';
import { SignOut } from '../../../core/session/sign-out';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { OnboardingService } from '../engine/onboarding-service';
import { ProgressStepsComponent } from './progress-steps-component';

it.each([
  ['opens the app after the last step', NEVER, ['/app/pages/dashboard']],
  ['leaves alone the page that a link has opened meanwhile', timer(1000), []],
])('%s', (_what, left$, opened) => {
  fillStorage({});
  vi.useFakeTimers();
  const navigateRoot = vi.fn<(address: string) => Promise<boolean>>().mockResolvedValue(true);
  const provide = (service: unknown, useValue: object) => ({ provide: service, useValue });
  TestBed.configureTestingModule({
    providers: [
      provide(OnboardingService, {
        currentStepName: 'THANK_YOU',
        translationPersonaChanges: of('patient'),
        nextUpSteps$: of([]),
        left$,
        submitPartialPatientDemographics: () => of(null),
      }),
      provide(NavController, { navigateRoot }),
      provide(SignOut, { begun$: NEVER }),
      ...[AppLogger, AuthService].map((service) => provide(service, {})),
    ],
  });
  TestBed.runInInjectionContext(() => new ProgressStepsComponent()).ionViewWillEnter();
  // Ten seconds cover the whole wait. This call does not let promises settle, so the first case
  // passes as long as no step before navigateRoot waits for one.
  vi.advanceTimersByTime(10_000);
  expect(navigateRoot.mock.calls.flat()).toEqual(opened);
  vi.useRealTimers();
});
