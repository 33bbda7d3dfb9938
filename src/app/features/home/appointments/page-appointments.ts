import { inject, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { pageData, type PageData } from '../../../shared/pages/page-data';
import { AutoCheckInService } from '../check-in/auto-check-in-service';
import { AppointmentService } from './appointment-service';

/**
 * The appointments, for a page that shows them. They are read again after a payment or a check-in,
 * and the patient who has just paid for one goes on to its check-in.
 */
export function pageAppointments(isOnScreen: Signal<boolean>): PageData<AppointmentDto[]> {
  const appointments = inject(AppointmentService);
  const autoCheckIn = inject(AutoCheckInService);
  let autoCheckInAppointmentRid: number | null = null;

  const data = pageData(isOnScreen, () =>
    appointments.getAppointments().pipe(
      tap((all) => {
        void autoCheckIn.autoCheckInIfNeeded(all, autoCheckInAppointmentRid);
        autoCheckInAppointmentRid = null;
      }),
    ),
  );
  appointments.makePaymentSucceededSubject.pipe(takeUntilDestroyed()).subscribe((rid) => {
    if (!isOnScreen()) return;
    autoCheckInAppointmentRid = rid;
    data.refresh();
  });
  appointments.checkInSucceededSubject.pipe(takeUntilDestroyed()).subscribe(() => {
    data.refresh();
  });
  return data;
}
