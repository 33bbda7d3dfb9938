/*
 * Sets one timer for the end of the waiting time and, when it fires, reports a timeout to the
 * store if the patient still waits. The caller's check is asked at that moment, since the provider
 * may have come after the scheduling. The timer lives no longer than the injector that provides
 * this service.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AppLogger } from '../../../../core/logging/app-logger';
import { JoinTimingService } from '../../../home/appointments/join-timing-service';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';

/** Ends a visit that the provider hasn't started before the appointment is over. */
@Injectable()
export class WaitingRoomTimeout {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);

  readonly scheduledWaitingRoomTimeout = signal(false);

  scheduleToEndWaitingRoomAutomatically(isStillWaiting: () => boolean): void {
    // Repeated calls are harmless: a second timer is never started.
    if (this.scheduledWaitingRoomTimeout()) return;
    const appointment = this.sessions.sessionInfo$.value?.appointmentCheckInInfo;
    // Returns with the signal still false, so a later call can schedule once the end time is
    // known.
    if (!appointment?.endUtc) {
      if (isStillWaiting()) this.logger.error('No session info found. Unable to schedule for waiting timeout.');
      return;
    }
    // Stays true after the timer has fired, which limits each instance to one schedule.
    this.scheduledWaitingRoomTimeout.set(true);
    this.joinTiming
      .getTimerForAutomaticallyEnd(appointment.startUtc, appointment.endUtc)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (isStillWaiting()) {
          this.logger.info('Waiting room timeout.');
          this.store.dispatch(TelehealthActions.MEETING_TIME_OUT());
        } else {
          this.logger.info('Waiting room timeout but provider joined.');
        }
      });
  }
}
