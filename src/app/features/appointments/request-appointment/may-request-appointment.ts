import { inject, type Signal } from '@angular/core';
import { catchError, concat, defer, forkJoin, fromEvent, map, of, race, switchMap } from 'rxjs';
import { whilePassing } from '../../../base/helpers/growing-pause';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { pageData, type PageData } from '../../../shared/pages/page-data';
import { AppointmentService } from '../list/appointment-service';

/**
 * True if the practice allows it, and there is a provider and a facility. After a lost answer it keeps what was known,
 * or else says no, and asks again by itself: a missing button would look as if the practice took no requests.
 */
export function mayRequestAppointment(isOnScreen: Signal<boolean>): PageData<boolean> {
  const appointments = inject(AppointmentService);
  const practiceConfig = inject(PracticeConfigService);
  const userContext = inject(UserContextService);
  const isWanted = () =>
    forkJoin([practiceConfig.practiceConfigCache$(), appointments.getProvider(), appointments.getFacility()]).pipe(
      map(([{ hasRequestAppointments }, provider, facility]) => !!hasRequestAppointments && !!provider && !!facility),
    );
  const answer: PageData<boolean> = pageData(isOnScreen, () => {
    let attempt = 0;
    return defer(() => (userContext.isLimited ? of(false) : isWanted())).pipe(
      catchError((failure: unknown, again$) => {
        const pause = race(whilePassing(failure, ++attempt), fromEvent(window, 'online'));
        // Answers before the pause: while a page loads, `RefreshManagerService` doesn't refresh its other parts.
        return concat(of(answer.value() ?? false), pause.pipe(switchMap(() => again$)));
      }),
    );
  });
  return answer;
}
