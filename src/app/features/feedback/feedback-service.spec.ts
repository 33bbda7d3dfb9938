import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, lastValueFrom, Observable, of, Subject, throwError } from 'rxjs';
import { PortalFeedbackApi } from '../../api/portal/portal-feedback-api';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { AppLogger } from '../../core/logging/app-logger';
import { AuthService } from '../../core/session/auth-service';
import { PatientPortalFeatureFlagService } from '../../core/session/patient-portal-feature-flag-service';
import { TelehealthFeatureFlagService } from '../telehealth/flags/telehealth-feature-flag-service';
import { FeedbackService } from './feedback-service';

/**
 * A BehaviorSubject, so a service that subscribes after a sign-out still learns of it at once.
 */
const loggedInStatus$ = new BehaviorSubject<boolean | null>(true);
/**
 * Read at each call of a flag, so a test can still change it after the providers are set up.
 */
const isOn = { Telehealth: true, PatientPortal: true };
const api = {
  v1FeedbackGet: vi.fn<() => Observable<unknown>>(),
  v1FeedbackPost: vi.fn<() => Observable<unknown>>(),
  v1FeedbackFeedbackUidPut: vi.fn<() => Observable<unknown>>(),
};
const error = vi.fn();
const answer = { type: 'Telehealth', area: 'None', rating: 'Great', feedback: 'Thanks' } as const;

beforeEach(() => {
  // This also takes away the return values, so the three of the API have to be set again below.
  // Without them the service would call pipe on undefined.
  vi.resetAllMocks();
  api.v1FeedbackGet.mockReturnValue(of({ canSubmitFeedback: true }));
  api.v1FeedbackPost.mockReturnValue(of('f1'));
  api.v1FeedbackFeedbackUidPut.mockReturnValue(of(undefined));
  loggedInStatus$.next(true);
  Object.assign(isOn, { Telehealth: true, PatientPortal: true });
  TestBed.configureTestingModule({
    providers: [
      { provide: PortalFeedbackApi, useValue: api },
      { provide: AuthService, useValue: { loggedInStatus$ } },
      { provide: AppLogger, useValue: { error } },
      { provide: TelehealthFeatureFlagService, useValue: { hasUsePatientFeedback: () => of(isOn.Telehealth) } },
      { provide: PatientPortalFeatureFlagService, useValue: { isInAppReviewEnabled: () => of(isOn.PatientPortal) } },
    ],
  });
});
// The last test pretends to be on Android, which mustn't reach beyond it.
afterEach(() => {
  pretendPhone({ system: 'web' });
});

// The last column counts the look-ups. A flag that is off answers without a request, hence 0.
// Feedback on the app depends on the PatientPortal flag alone, so switching Telehealth off changes
// nothing for it. An answer of null counts as a refusal.
it.each([
  ['the practice may be told', {}, { canSubmitFeedback: true }, true, 1],
  ['the feature is off', { PatientPortal: false }, { canSubmitFeedback: true }, false, 0],
  ['only that for visits is off', { Telehealth: false }, { canSubmitFeedback: true }, true, 1],
  ['the patient has told enough', {}, { canSubmitFeedback: false }, false, 1],
  ['the service says nothing', {}, null, false, 1],
])('asks, or not, when %s', async (_, flags, permission, isAsked, lookUps) => {
  Object.assign(isOn, flags);
  api.v1FeedbackGet.mockReturnValue(of(permission));
  const service = TestBed.inject(FeedbackService);
  const answer$ = service.checkAndEmitFeedbackDisplay('PatientPortal', 'BillingPayment');
  expect(await lastValueFrom(answer$)).toBe(isAsked);
  expect(service.showFeedback$.value).toEqual(
    isAsked ? { show: true, type: 'PatientPortal', area: 'BillingPayment', sessionId: null } : { show: false },
  );
  expect(api.v1FeedbackGet).toHaveBeenCalledTimes(lookUps);
});

// The failure is logged once and becomes false, so the stream still emits and completes, and no
// question goes out.
it('asks nothing, and fails nobody, when nobody can tell whether to ask', async () => {
  api.v1FeedbackGet.mockReturnValue(throwError(() => new Error('offline')));
  const service = TestBed.inject(FeedbackService);
  expect(await lastValueFrom(service.checkAndEmitFeedbackDisplay('PatientPortal', 'ClinicalForm'))).toBe(false);
  expect(service.showFeedback$.value).toEqual({ show: false });
  expect(error).toHaveBeenCalledOnce();
});

describe('somebody who signs out', () => {
  // The first call is waiting for its permission when the sign-out ends it. The second begins when
  // the status is already false, so it ends before it can wait for anything. The permission then
  // finds no listener.
  it('isn’t asked, even if the permission comes later', () => {
    const permission$ = new Subject();
    api.v1FeedbackGet.mockReturnValue(permission$);
    const service = TestBed.inject(FeedbackService);
    service.checkAndEmitFeedbackDisplay('Telehealth', 'None', 's1').subscribe();
    loggedInStatus$.next(false);
    service.checkAndEmitFeedbackDisplay('Telehealth', 'None', 's1').subscribe();
    permission$.next({ canSubmitFeedback: true });
    expect(service.showFeedback$.value).toEqual({ show: false });
  });

  // The sign-out itself takes the question back, and signing in again doesn't restore it.
  it('leaves no question to the next person', async () => {
    const service = TestBed.inject(FeedbackService);
    await firstValueFrom(service.checkAndEmitFeedbackDisplay('Telehealth', 'None', 's1'));
    loggedInStatus$.next(false);
    loggedInStatus$.next(true);
    expect(service.showFeedback$.value).toEqual({ show: false });
  });
});

// Both calls pass s1, but only the record for Telehealth gets a telehealthSessionId. For the other
// type the field is left out.
it('names the visit only in feedback on one', () => {
  const service = TestBed.inject(FeedbackService);
  service.initFeedbackForm('Telehealth', 'None', 's1').subscribe();
  service.initFeedbackForm('PatientPortal', 'ClinicalForm', 's1').subscribe();
  expect(api.v1FeedbackPost.mock.calls).toEqual([
    [{ type: 'Telehealth', area: 'None', rating: 'None', telehealthSessionId: 's1' }],
    [{ type: 'PatientPortal', area: 'ClinicalForm', rating: 'None' }],
  ]);
});

// The update goes to f1, the id from the last successful start. When the next start fails, the
// service forgets f1 too, otherwise the new answer would overwrite the old record. So the second
// update sends nothing and the count stays at 1.
it('sends answers to the last record, and to none if that failed', async () => {
  const service = TestBed.inject(FeedbackService);
  expect(await firstValueFrom(service.initFeedbackForm('Telehealth'))).toBe('f1');
  api.v1FeedbackFeedbackUidPut.mockReturnValue(throwError(() => 'broken'));
  expect(await firstValueFrom(service.updateFeedbackForm(answer))).toBeNull();
  expect(api.v1FeedbackFeedbackUidPut).toHaveBeenCalledExactlyOnceWith('f1', answer);

  api.v1FeedbackPost.mockReturnValue(throwError(() => 'broken'));
  expect(await firstValueFrom(service.initFeedbackForm('Telehealth'))).toBeNull();
  expect(await firstValueFrom(service.updateFeedbackForm(answer))).toBeNull();
  expect(api.v1FeedbackFeedbackUidPut).toHaveBeenCalledTimes(1);
});

it('sends an answer to its end, though the patient closes the question at once', () => {
  const giveUp = vi.fn();
  // This request doesn't answer, and giveUp runs if somebody cancels it.
  api.v1FeedbackFeedbackUidPut.mockReturnValue(new Observable(() => giveUp));
  const service = TestBed.inject(FeedbackService);
  service.initFeedbackForm('Telehealth').subscribe();
  // The service shares the request without counting its subscribers, so it outlives the only one.
  // If it were cancelled with the last subscriber, giveUp would be called here.
  service.updateFeedbackForm(answer).subscribe().unsubscribe();
  expect(api.v1FeedbackFeedbackUidPut).toHaveBeenCalledOnce();
  expect(giveUp).not.toHaveBeenCalled();
});

it('asks for a review in the store on a phone, and only logs when that fails', async () => {
  await TestBed.inject(FeedbackService).requestInAppReview(); // a browser has no store
  const phone = pretendPhone({
    system: 'android',
    answers: { 'InAppReview.requestReview': () => Promise.reject(new Error('no store')) },
  });
  // The service looks for the store when it is made, and the one from TestBed was made before
  // there was a phone. A second one is needed, made in an injection context because its fields
  // call inject.
  await TestBed.runInInjectionContext(() => new FeedbackService()).requestInAppReview();
  expect(phone.calls).toMatchObject([{ name: 'InAppReview.requestReview' }]);
  // Exactly one error also shows that the call in the browser, where there is no store, passed
  // without logging.
  expect(error).toHaveBeenCalledExactlyOnceWith('Error requesting in-app review:', new Error('no store'));
});
