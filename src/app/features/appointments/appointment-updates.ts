import { inject, Injectable } from '@angular/core';
import { map, merge, type Observable, tap } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { Overlays } from '../../base/feedback/overlays';
import { isBefore, isBeforeToday } from '../../base/helpers/date-helpers';
import { LocalTimeZone } from '../../core/language/local-time-zone';
import { findSame } from './list/appointment-name';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';

/** Tells pages when to load their appointments again, and finds a shown appointment in the new list. */
@Injectable({ providedIn: 'root' })
export class AppointmentUpdates {
  private readonly appointments = inject(AppointmentService);
  private readonly timing = inject(JoinTimingService);
  private readonly overlays = inject(Overlays);

  /** Appointments that a toast has reported as gone, by `appointmentCustomId`: several pages may notice it. */
  private readonly toldGone = new Set<string>();

  /** Emits each time that these appointments should be loaded again: one ends, a day begins, or the time zone changes. */
  whenOutdated(shown: readonly AppointmentDto[]): Observable<unknown> {
    return merge(this.timing.endsAndNewDay(shown), LocalTimeZone.localTimeZoneChanged);
  }

  /**
   * Loads an appointment again, under the `appointmentCustomId` that page addresses contain. Undefined: it was canceled
   * or moved, and a toast has said so.
   */
  findAgain(appointment: AppointmentDto): Observable<AppointmentDto | undefined> {
    const { appointmentCustomId, startUtc, endUtc } = appointment;
    return this.appointments.getAppointments().pipe(
      map((all) => {
        const found = findSame(all, appointment);
        if (found) return Object.assign(found, { appointmentCustomId });
        // Past ones may be missing from the list without being canceled.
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
