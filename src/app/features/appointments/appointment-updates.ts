import { inject, Injectable } from '@angular/core';
import { delay, EMPTY, map, merge, type Observable, Subject, tap, timer } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { Overlays } from '../../base/feedback/overlays';
import { isBefore, isBeforeToday, secondsToMs } from '../../base/helpers/date-helpers';
import { LocalTimeZone } from '../../core/language/local-time-zone';
import { findSame } from './appointment-name';
import { AppointmentService } from './appointment-service';
import { JoinTimingService } from './join-timing-service';

/** How soon a list that may lack a new payment or check-in is loaded again. */
const lateMs = secondsToMs(5);

/** Tells pages when to load their appointments again, and finds a shown appointment in the new list. */
@Injectable({ providedIn: 'root' })
export class AppointmentUpdates {
  private readonly appointments = inject(AppointmentService);
  private readonly timing = inject(JoinTimingService);
  private readonly overlays = inject(Overlays);

  /** Emits when a step was refused or got no answer. */
  readonly unsettled$ = new Subject<void>();
  /** Emits some time after `unsettled$`: the practice may hear late that such a step has worked. */
  private readonly settled$ = new Subject<void>();
  /** Appointments that a toast has reported as gone, by `appointmentCustomId`: several pages may notice it. */
  private readonly toldGone = new Set<string>();

  constructor() {
    this.unsettled$.pipe(delay(lateMs)).subscribe(this.settled$);
  }

  /** Emits each time these appointments should be loaded again. */
  whenOutdated(shown: readonly AppointmentDto[]): Observable<unknown> {
    const late$ = this.appointments.areLate(shown) ? timer(lateMs) : EMPTY;
    const { localTimeZoneChanged } = LocalTimeZone;
    return merge(this.unsettled$, this.settled$, this.timing.endsAndNewDay(shown), localTimeZoneChanged, late$);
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
