/*
 * Connects the consent service with the page's dialog. Each time the service wants the question
 * shown, `askWhenFree` waits for the page lock to be free, `ask` opens the dialog, and the answer
 * goes back to the service as true or false. The end of the visit or of the page unsubscribes the
 * whole chain, which also closes an open question.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { EMPTY, filter, map, Observable, switchMap, take } from 'rxjs';
import { TelehealthStore } from '../../visits/telehealth-store';
import { untilVisitEnds } from '../../visits/until-visit-ends';
import { TranscriptionConsentService } from '../consent/transcription-consent-service';
import { MeetingPageLock } from '../controls/meeting-page-lock';
import { Visitor } from '../visitor/visitor';

const answers = [
  { text: 'telehealth.transcription.DISAGREE', role: 'cancel', color: 'grey' },
  { text: 'telehealth.transcription.AGREE', role: 'confirm', color: 'green' },
];

/** Asks the patient whether the visit may be transcribed. */
@Injectable()
export class TranscriptionQuestion {
  private readonly consent = inject(TranscriptionConsentService);
  private readonly visitor = inject(Visitor);
  private readonly lock = inject(MeetingPageLock);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly screenLocked$ = toObservable(this.lock.screenLocked);

  /**
   * `requireSync` makes this throw at creation unless the stream has a value at once, so the
   * signal is never undefined for want of a first value.
   */
  readonly recordingInProgress = toSignal(this.consent.recordingInprogress$, { requireSync: true });

  /** Called once for each visit. */
  prepare(): void {
    this.visitor.prepareConsent(this.consent);
    // When the stream turns false, `switchMap` drops the inner stream: a waiting question is never
    // shown, and an open one is closed without an answer.
    this.consent.showTranscriptionConsentPopup$
      .pipe(
        switchMap((isAsked) => (isAsked ? this.askWhenFree() : EMPTY)),
        untilVisitEnds(this.store),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((accepted) => {
        this.consent.handleTranscriptionRequest(accepted);
      });
  }

  /** Waits until the patient has joined and answered any other question. */
  private askWhenFree(): Observable<boolean> {
    // A change of `screenLocked` is only the occasion to look; `isHeld` decides. `take(1)` stands
    // before the question, so that later lock changes can't ask it again. Roles other than the two
    // buttons' count as no answer and are dropped.
    return this.screenLocked$.pipe(
      filter(() => !this.lock.isHeld),
      take(1),
      switchMap(() => this.ask()),
      filter((role) => role === 'confirm' || role === 'cancel'),
      map((role) => role === 'confirm'),
    );
  }

  /** Unsubscribing closes the question. */
  private ask(): Observable<string | undefined> {
    return new Observable((listener) => {
      const question = new AbortController();
      const options = { answers, backdropDismiss: false, signal: question.signal };
      this.lock.ask('telehealth.transcription.MEETING_BEING_TRANSCRIBED', options).then(
        (role) => {
          listener.next(role);
          listener.complete();
        },
        (failure: unknown) => {
          listener.error(failure);
        },
      );
      // Also runs after an answer or a failure, when the promise is settled and the abort can't
      // change its result.
      return () => {
        question.abort();
      };
    });
  }
}
