/*
 * Tests the questions as a patient meets them, by tapping buttons that are found by their names.
 * The first group drives the flow about the app alone and checks what it sends, when it closes and
 * whether it asks for a review. The second sends questions through showFeedback$ and watches
 * whether the popup opens. Both use the same pretended service, whose calls are cleared before
 * each test.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, NEVER, type Observable, of, Subject } from 'rxjs';
import { type FeedbackRequest, FeedbackService } from '../feedback-service';
import { FeedbackPopupComponent } from './feedback-popup-component';
import { PatientPortalFeedbackFlowsComponent } from './patient-portal-feedback-flows-component';

const service = {
  showFeedback$: new BehaviorSubject<FeedbackRequest>({ show: false }),
  initFeedbackForm: vi.fn<() => Observable<unknown>>(),
  updateFeedbackForm: vi.fn<() => Observable<unknown>>(() => of(null)),
  requestInAppReview: vi.fn(() => Promise.resolve()),
};

beforeEach(() => {
  // Clears the calls but keeps the implementations, so updateFeedbackForm goes on answering null.
  vi.clearAllMocks();
  service.showFeedback$.next({ show: false });
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: FeedbackService, useValue: service }],
  });
});

/**
 * Finds a button by its text or its label for screen readers, and refuses one that is disabled,
 * since a patient couldn't tap it either. The tick afterwards brings the page up to date for the
 * next tap.
 */
function tap({ nativeElement }: ComponentFixture<unknown>, name: string): void {
  const buttons = (nativeElement as HTMLElement).querySelectorAll<HTMLElement>('button, ion-button');
  const button = [...buttons].find((one) => [one.textContent.trim(), one.ariaLabel].includes(name));
  if (!button || ('disabled' in button && button.disabled)) throw new Error(`There is no ${name}`);
  button.click();
  TestBed.tick();
}

const like = { type: 'PatientPortal', area: 'BillingPayment', rating: 'Great', feedback: '' };
const dislike = { ...like, rating: 'HadIssue' };

describe('feedback on the app', () => {
  // The columns are the taps, the answers sent and the number of reviews asked for. Somebody who
  // tells why sends two answers, one with the thumb and one with the submit button.
  it.each([
    ['likes it', ['feedback.GREAT'], [like], 1],
    ['closes it at once', ['app.CLOSE'], [], 0],
    ['doesn’t like it', ['feedback.HAD_ISSUES', 'app.CANCEL'], [dislike], 0],
    ['tells why', ['feedback.HAD_ISSUES', 'feedback.SUBMIT', 'app.CLOSE'], [dislike, dislike], 0],
  ])('goes on for somebody who %s', (_, taps, answers, reviews) => {
    const fixture = TestBed.createComponent(PatientPortalFeedbackFlowsComponent);
    fixture.componentRef.setInput('feedbackArea', 'BillingPayment');
    fixture.detectChanges();
    const dismissed = vi.fn();
    fixture.componentInstance.dismissed.subscribe(dismissed);
    for (const name of taps) {
      // Checked before each tap, so only the last one may close the flow.
      expect(dismissed).not.toHaveBeenCalled();
      tap(fixture, name);
    }
    expect(dismissed).toHaveBeenCalledExactlyOnceWith(true);
    expect(service.updateFeedbackForm.mock.calls.flat()).toEqual(answers);
    expect(service.requestInAppReview).toHaveBeenCalledTimes(reviews);
  });

  it('can be closed while the answer is on its way', () => {
    // The answer doesn't arrive, so the one dismissal below can only come from the close button.
    service.updateFeedbackForm.mockReturnValueOnce(NEVER);
    const fixture = TestBed.createComponent(PatientPortalFeedbackFlowsComponent);
    fixture.detectChanges();
    const dismissed = vi.fn();
    fixture.componentInstance.dismissed.subscribe(dismissed);
    tap(fixture, 'feedback.GREAT');
    tap(fixture, 'app.CLOSE');
    expect(dismissed).toHaveBeenCalledOnce();
  });
});

describe('the popup', () => {
  const ask = (sessionId: string) => {
    service.showFeedback$.next({ show: true, type: 'Telehealth', area: 'None', sessionId });
  };
  // Counts a popup that isn't on the page as closed.
  const openModal = ({ nativeElement }: ComponentFixture<unknown>) => {
    TestBed.tick();
    return (nativeElement as HTMLElement).querySelector<HTMLIonModalElement>('ion-modal')?.isOpen ?? false;
  };

  it('opens for the later of two questions, and closes with the session', () => {
    const records = [new Subject(), new Subject()];
    // The first call gets the first record and the second call the second: with one call counted,
    // the index is 1 - 1 = 0.
    service.initFeedbackForm.mockImplementation(() => records[service.initFeedbackForm.mock.calls.length - 1] ?? of());
    const fixture = TestBed.createComponent(FeedbackPopupComponent);
    ask('s1');
    ask('s2');
    // The second question has replaced the first, so this late record opens nothing.
    records[0]?.next('f1');
    expect(openModal(fixture)).toBe(false);
    records[1]?.next(null); // the popup also opens without a record
    expect(openModal(fixture)).toBe(true);
    service.showFeedback$.next({ show: false });
    expect(openModal(fixture)).toBe(false);
  });
});
