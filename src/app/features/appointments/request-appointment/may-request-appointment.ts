import { inject, type Signal } from '@angular/core';
import { forkJoin, map, of, switchMap } from 'rxjs';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { pageData, type PageData } from '../../../shared/pages/page-data';
import { AppointmentService } from '../appointment-service';

/** True if the practice allows it, and there is a provider and a facility. */
export function mayRequestAppointment(isOnScreen: Signal<boolean>): PageData<boolean> {
  const appointments = inject(AppointmentService);
  const practiceConfig = inject(PracticeConfigService);
  const userContext = inject(UserContextService);
  const isWanted = () =>
    forkJoin([practiceConfig.practiceConfigCache$(), appointments.getProvider(), appointments.getFacility()]).pipe(
      map(([{ hasRequestAppointments }, provider, facility]) => !!hasRequestAppointments && !!provider && !!facility),
    );
  return pageData(isOnScreen, () =>
    userContext.isLimited().pipe(switchMap((isLimited) => (isLimited ? of(false) : isWanted()))),
  );
}
