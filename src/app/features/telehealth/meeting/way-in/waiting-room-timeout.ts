/*
 * Plans a single check for the time when the wait should be over. When the timer fires, the
 * practice is asked once more whether the provider has started, and the answer leads either to
 * `MEETING_TIME_OUT` or to `PROVIDER_STARTED_SESSION`. The visit's data has to be in
 * `sessionInfo$` before the scheduling, and the caller's `isStillWaiting` is asked anew at each
 * decision.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, defer, of, switchMap } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { JoinTimingService } from '../../../appointments/list/join-timing-service';
import { retryEvent } from '../../visits/lost-answers';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { untilVisitEnds } from '../until-visit-ends';

/** Ends a visit that the provider hasn't started before the appointment is over. */
@Injectable()
export class WaitingRoomTimeout {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Never set back here, so one instance plans at most one timeout.
   */
  readonly scheduledWaitingRoomTimeout = signal(false);

  scheduleToEndWaitingRoomAutomatically(isStillWaiting: () => boolean): void {
    if (this.scheduledWaitingRoomTimeout()) return;
    const { id = '', appointmentCheckInInfo: appointment } = this.sessions.sessionInfo$.value ?? {};
    // Without an end there is nothing to plan. The flag stays false, so a later call can try again
    // once the data is there.
    if (!appointment?.endUtc) {
      if (isStillWaiting()) this.logger.error('No session info found. Unable to schedule for waiting timeout.');
      return;
    }
    // Set before anything asynchronous starts, so that a second call meanwhile returns at the top.
    this.scheduledWaitingRoomTimeout.set(true);
    // Asks once more: a phone that was asleep may have missed the provider's start.
    const providerStarted$ = defer(() => (isStillWaiting() ? this.sessions.isProviderStarted(id) : of(true))).pipe(
      retryEvent(),
      catchError(() => of(false)),
    );
    // Waits for the practice's settings, which may give short appointments more time.
    this.joinTiming
      .initialize()
      .pipe(
        switchMap(() => this.joinTiming.getTimerForAutomaticallyEnd(appointment.startUtc, appointment.endUtc)),
        switchMap(() => providerStarted$),
        untilVisitEnds(this.store),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((providerStarted) => {
        // Looks again, since the patient may have gone in while the question was under way. A
        // question that failed counts as "not started", so a patient still waiting is timed out
        // then, too.
        if (isStillWaiting() && !providerStarted) {
          this.logger.info('Waiting room timeout.');
          this.store.dispatch(TelehealthActions.MEETING_TIME_OUT());
        } else {
          this.logger.info('Waiting room timeout but provider joined.');
          this.store.dispatch(TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted: true }));
        }
      });
  }
}
