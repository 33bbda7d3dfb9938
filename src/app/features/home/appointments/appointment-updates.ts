import { inject, Injectable } from '@angular/core';
import { EMPTY, map, merge, type Observable, Subject, tap, timer } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { Overlays } from '../../../base/feedback/overlays';
import { isBefore, isBeforeToday, secondsToMs } from '../../../base/helpers/date-helpers';
import { findSame } from './appointment-name';
import { AppointmentService } from './appointment-service';
import { JoinTimingService } from './join-timing-service';

/** How long a list that hasn't heard of a payment or a check-in stays before it is read again. */
const lateMs = secondsToMs(5);

/** For whoever shows appointments: when to read them again, and what has become of one. */
@Injectable({ providedIn: 'root' })
export class AppointmentUpdates {
  private readonly appointments = inject(AppointmentService);
  private readonly timing = inject(JoinTimingService);
  private readonly overlays = inject(Overlays);

  /** What a patient wanted to do with an appointment didn't get through, or its answer didn't: the practice knows more. */
  readonly unsettled$ = new Subject<void>();
  /** By `appointmentCustomId`. The check-in and the page below it both find out, and the patient reads it once. */
  private readonly toldGone = new Set<string>();

  /** Tells each time that what is shown of these may no longer be true. */
  whenOutdated(shown: readonly AppointmentDto[]): Observable<unknown> {
    const late$ = this.appointments.areLate(shown) ? timer(lateMs) : EMPTY;
    return merge(this.unsettled$, this.timing.endsAndNewDay(shown), late$);
  }

  /**
   * The appointment as the practice has it now, under the id that addresses know. A check-in or a payment may have given
   * it another `rid`, and a series shares one. None: it was canceled or moved, and the patient reads that.
   */
  findAgain(appointment: AppointmentDto): Observable<AppointmentDto | undefined> {
    const { appointmentCustomId, startUtc, endUtc } = appointment;
    return this.appointments.getAppointments().pipe(
      map((all) => {
        const found = findSame(all, appointment);
        if (found) return Object.assign(found, { appointmentCustomId });
        // What has ended, or began on an earlier day, may have left the list without being canceled.
        return isBeforeToday(startUtc) || isBefore(endUtc, Date.now()) ? appointment : undefined;
      }),
      tap((found) => {
        if (found || this.toldGone.has(appointmentCustomId)) return;
        this.toldGone.add(appointmentCustomId);
        void this.overlays.showDismissToast('checkin.GONE', 'information');
      }),
    );
  }
}
