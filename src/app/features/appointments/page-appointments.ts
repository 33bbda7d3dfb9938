import { computed, inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { map, switchMap, tap } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { compareDates } from '../../base/helpers/date-helpers';
import { RecentChanges } from '../../core/requests/recent-changes';
import { pageData, type PageData } from '../../shared/pages/page-data';
import { AppointmentUpdates } from './appointment-updates';
import { AutoCheckInService } from './check-in/auto-check-in-service';
import { AppointmentService } from './list/appointment-service';

/**
 * The appointments for a page, loaded again after a payment or a check-in and when time changes them. Leads a patient
 * who has just paid for one on to its check-in.
 */
export function pageAppointments(isOnScreen: Signal<boolean>): PageData<AppointmentDto[]> {
  const appointments = inject(AppointmentService);
  const updates = inject(AppointmentUpdates);
  const autoCheckIn = inject(AutoCheckInService);
  const { follow } = inject(RecentChanges);
  /** An appointment to which the patient has checked in since the last answer. */
  const checkedInId = signal<string | null>(null);
  let autoCheckInAppointmentRid: number | null = null;

  const data = pageData(isOnScreen, () =>
    appointments.getAppointments().pipe(
      follow,
      // The scheduler cache sends appointments that have begun after all others.
      map((all) => all.toSorted((one, other) => compareDates(other.startUtc, one.startUtc))),
      tap((all) => {
        checkedInId.set(null);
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
  appointments.checkInSucceededSubject.pipe(takeUntilDestroyed()).subscribe((appointmentCustomId) => {
    checkedInId.set(appointmentCustomId);
    data.refresh();
  });
  toObservable(data.value)
    .pipe(
      switchMap((shown = []) => updates.whenOutdated(shown)),
      takeUntilDestroyed(),
    )
    .subscribe(() => {
      data.refresh();
    });
  // Copies after a failure: buttons stop working when the page is left, and start again only with a new object.
  const value = computed(() => {
    const id = checkedInId();
    if (!id && !data.error()) return data.value();
    return data.value()?.map((shown) => ({
      ...shown,
      ...(shown.appointmentCustomId === id && { hasPatientCheckedIn: true }),
    }));
  });
  return { ...data, value };
}
