import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime, catchError, defer, filter, of, switchMap } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { JoinTimingService } from '../../../appointments/list/join-timing-service';
import { retryEvent } from '../../visits/lost-answers';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { untilVisitEnds } from '../../visits/until-visit-ends';
import { MeetingLayout } from '../controls/meeting-layout';
import { AudioVideoController } from '../devices/audio-video-controller';
import { VisitNotices } from '../messages/visit-notices';

/** Ends the wait for the provider: when they start the visit, or when the appointment is over. */
@Injectable()
export class WaitingRoom {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly controller = inject(AudioVideoController);
  private readonly notices = inject(VisitNotices);
  private readonly layout = inject(MeetingLayout);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly sessionStatus = this.store.selectSignal(TelehealthSelectors.status);
  private readonly waitRoom = this.store.selectSignal(TelehealthSelectors.waitRoom);

  readonly scheduledWaitingRoomTimeout = signal(false);

  init(): void {
    this.store
      .select(TelehealthSelectors.waitRoom)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.onWaitRoomChanged();
      });
    this.store
      .select(TelehealthSelectors.menu)
      .pipe(
        auditTime(500),
        filter(({ sessionReady }) => sessionReady),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        this.scheduleToEndWaitingRoomAutomatically();
      });
  }

  /** Leads into the visit once the patient is connected and the provider has started, in any order. */
  onWaitRoomChanged(): void {
    const isConnected = this.sessionStatus() === TelehealthSessionStatus.Started;
    if (!isConnected || !this.waitRoom().providerStarted || this.controller.isAudioElementBound) return;
    void this.controller.bindAudioElement();
    this.notices.sayThatVisitBegins();
    // Not if the spotlight has replaced the waiting room already.
    if (this.layout.isWaitingRoom()) this.layout.showChosen();
  }

  /** Ends a visit that the provider hasn't started before the appointment is over. */
  private scheduleToEndWaitingRoomAutomatically(): void {
    if (this.scheduledWaitingRoomTimeout()) return;
    const isStillWaiting = this.layout.isWaitingRoom;
    const { id = '', appointmentCheckInInfo: appointment } = this.sessions.sessionInfo$.value ?? {};
    if (!appointment?.endUtc) {
      if (isStillWaiting()) this.logger.error('No session info found. Unable to schedule for waiting timeout.');
      return;
    }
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
