/*
 * Checks how the patient portal's switches turn a fetched flag document and a practice number into
 * on or off. The service under test comes from Angular's injector, with the flag request, the
 * practice number and the error handler replaced. Each test asks first and then answers through a
 * shared subject, which lets it control when a request succeeds or fails.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import type { PatientPortalFeatureFlag } from '../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../api/portal/portal-feature-flags-api';
import { MobilePatientPortalFeatureFlagService } from './patient-portal-feature-flag-service';
import { UserContextService } from './user-context-service';

describe('the switches of the patient portal', () => {
  let answer: Subject<PatientPortalFeatureFlag | null>;
  // Reads the variable at call time, so a subject assigned later serves the next request.
  const getPatientPortalFeatureFlag = vi.fn(() => answer);
  const handleError = vi.fn();
  const forPractice = (clientId$: Observable<number>) => {
    TestBed.configureTestingModule({
      providers: [
        { provide: PortalFeatureFlagsApi, useValue: { getPatientPortalFeatureFlag } },
        { provide: UserContextService, useValue: { clientId$ } },
        { provide: ErrorHandler, useValue: { handleError } },
      ],
    });
    return TestBed.inject(MobilePatientPortalFeatureFlagService);
  };

  beforeEach(() => {
    answer = new Subject();
    vi.clearAllMocks();
  });

  // Practice 202 asks in each row: [101, 202] contains it, [203] doesn't, and a null flag counts
  // as off.
  it.each([
    ['for everybody', { enableForEveryone: true, clientRids: [] }, true],
    ['for this practice', { enableForEveryone: false, clientRids: [101, 202] }, true],
    ['for another one', { enableForEveryone: false, clientRids: [203] }, false],
    ['for nobody', null, false],
  ])('are on %s', async (_, useInAppReview, isOn) => {
    const flags = forPractice(of(202));
    // Subscribes at once; a plain subject doesn't replay, so answering before this line would lose
    // the value.
    const question = firstValueFrom(flags.isInAppReviewEnabled());
    answer.next({ useInAppReview });
    expect(await question).toBe(isOn);
  });

  it('are off while nobody is signed in', async () => {
    const flags = forPractice(throwError(() => new Error('No access token')));
    const question = firstValueFrom(flags.isInAppReviewEnabled());
    // On for everyone, so the false below can only come from the failed practice number.
    answer.next({ useInAppReview: { enableForEveryone: true, clientRids: [] } });
    expect(await question).toBe(false);
  });

  it('are fetched once; after a failure all who wait hear "off" and the next question asks again', async () => {
    const flags = forPractice(of(202));
    const waiting = Promise.all([
      firstValueFrom(flags.isInAppReviewEnabled()),
      firstValueFrom(flags.isConfidentialCommsPrefRemovalEnabled()),
    ]);
    expect(getPatientPortalFeatureFlag).toHaveBeenCalledTimes(1);
    answer.error('offline');
    expect(await waiting).toEqual([false, false]);
    expect(handleError).toHaveBeenCalledExactlyOnceWith('offline');

    // An errored subject can't emit again, so the second request needs a new one.
    answer = new Subject();
    const next = firstValueFrom(flags.isInAppReviewEnabled());
    answer.next({ useInAppReview: { enableForEveryone: true, clientRids: [] } });
    expect(await next).toBe(true);
    // Nothing is emitted for this question: it gets the kept answer, and the count stays at one
    // failed and one successful request.
    expect(await firstValueFrom(flags.isInAppReviewEnabled())).toBe(true);
    expect(getPatientPortalFeatureFlag).toHaveBeenCalledTimes(2);
  });
});
