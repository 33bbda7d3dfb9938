import { TestBed } from '@angular/core/testing';
import { Overlays } from '../../../base/feedback/overlays';
import { askToLeave } from './ask-to-leave';
import { OnboardingService } from './onboarding-service';

it.each([
  ['/leaving', true, false],
  ['/leaving', false, true],
  ['/reset-password/acme/key', true, false],
  ['/onboarding/insurance-photo', true, true],
  ['/app/pages/billing', true, true], // leads back to the question
  ['/login', true, true],
])('to %s with an answer typed: %s, leaves without a question: %s', async (url, hasAnswer, isFree) => {
  const presentNotice = vi.fn(() => Promise.resolve({ deleteChanges: true }));
  TestBed.configureTestingModule({
    providers: [
      { provide: OnboardingService, useValue: { hasAnswer: () => hasAnswer } },
      { provide: Overlays, useValue: { presentNotice } },
    ],
  });
  const mayLeave = TestBed.runInInjectionContext(() => askToLeave(null, null, null, { url }));
  expect(await mayLeave).toBe(true);
  expect(presentNotice).toHaveBeenCalledTimes(isFree ? 0 : 1);
});
