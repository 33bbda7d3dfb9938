import { inject, Injectable } from '@angular/core';
import {
  BehaviorSubject,
  defer,
  distinctUntilChanged,
  forkJoin,
  fromEvent,
  map,
  merge,
  NEVER,
  type Observable,
  repeat,
  startWith,
  switchMap,
  take,
  timer,
} from 'rxjs';
import type { AppointmentRecord } from '../../../api/portal/appointment';
import {
  absDiffMs,
  addMinutes,
  addOffsets,
  asUtc,
  isAfter,
  minutesToMs,
  secondsToMs,
  startOfTomorrow,
} from '../../../base/helpers/date-helpers';
import { defaultPreSessionWaitingRoomMinutes } from '../../telehealth/visits/telehealth-constants';
import { TelehealthFeatureFlagService } from '../../telehealth/visits/telehealth-feature-flag-service';

/** A browser fires at once what should wait longer. */
const longestDelayMs = 2 ** 31 - 1;

/** When an appointment's waiting room opens, and when the appointment is over. */
@Injectable({ providedIn: 'root' })
export class JoinTimingService {
  private readonly flags = inject(TelehealthFeatureFlagService);

  /** Whether the practice has durations of its own. */
  enableDurationConfiguration = false;
  /** In minutes. */
  preSessionWaitingRoomDuration = defaultPreSessionWaitingRoomMinutes;
  /** In minutes. */
  minimumDuration: number | undefined;
  private readonly durations$ = new BehaviorSubject(this.durations);

  initialize(): Observable<true> {
    return forkJoin([this.flags.getDurationConfiguration(), this.flags.hasDurationConfiguration()]).pipe(
      map(([{ preSessionWaitingRoomDurationInMinutes, minimumDurationInMinutes }, isOn]) => {
        this.enableDurationConfiguration = isOn;
        // Nothing stays of the practice that somebody else on this phone goes to.
        const waitingRoomDuration = isOn ? preSessionWaitingRoomDurationInMinutes : undefined;
        this.preSessionWaitingRoomDuration = waitingRoomDuration ?? defaultPreSessionWaitingRoomMinutes;
        this.minimumDuration = minimumDurationInMinutes;
        this.durations$.next(this.durations);
        return true;
      }),
    );
  }

  /** Each tells once that something about the appointment has changed. */
  getTimersForEventChange({ startUtc, endUtc }: AppointmentRecord): Observable<unknown>[] {
    const instants = [this.closingInstant(startUtc, endUtc), this.openingInstant(startUtc)];
    return instants.filter((instant) => !hasPassed(instant)).map(justAfter);
  }

  /** Also when the practice's durations come after the appointment: its timers are set anew. */
  nowAndAtEventChange(appointment: AppointmentRecord): Observable<unknown> {
    return this.durations$.pipe(
      distinctUntilChanged(),
      switchMap(() => merge(...this.getTimersForEventChange(appointment)).pipe(startWith(null))),
    );
  }

  /** Tells each time that one of these ends or a day begins. */
  endsAndNewDay(appointments: readonly AppointmentRecord[]): Observable<unknown> {
    const newDay$ = defer(() => justAfter(startOfTomorrow())).pipe(repeat());
    const ends$ = this.durations$.pipe(
      distinctUntilChanged(),
      switchMap(() => {
        const ends = appointments.map(({ startUtc, endUtc }) => this.closingInstant(startUtc, endUtc));
        return merge(...ends.filter((end) => !hasPassed(end)).map(justAfter));
      }),
    );
    return merge(newDay$, ends$);
  }

  /** Takes the times as the practice sends them with a visit. */
  getTimerForAutomaticallyEnd(startUtc: string, endUtc: string): Observable<unknown> {
    return justAfter(this.closingInstant(asUtc(startUtc), asUtc(endUtc)));
  }

  isAppointmentAbleToJoin(startUtc: string): boolean {
    return hasPassed(this.openingInstant(startUtc));
  }

  isAppointmentEnded(startUtc: string, endUtc: string): boolean {
    return hasPassed(this.closingInstant(startUtc, endUtc));
  }

  /** Some practices give short appointments more time. */
  calculateEndTimeWithMinimumDuration(startUtc: string, endUtc: string): string {
    if (!this.enableDurationConfiguration || !this.minimumDuration) return endUtc;
    const isShort = absDiffMs(startUtc, endUtc) < minutesToMs(this.minimumDuration);
    return isShort ? addMinutes(startUtc, this.minimumDuration).toISOString() : endUtc;
  }

  private get durations(): string {
    return String([this.enableDurationConfiguration, this.preSessionWaitingRoomDuration, this.minimumDuration]);
  }

  private openingInstant(startUtc: string): Date {
    return addMinutes(startUtc, -this.preSessionWaitingRoomDuration);
  }

  private closingInstant(startUtc: string, endUtc: string): Date {
    return addOffsets(this.calculateEndTimeWithMinimumDuration(startUtc, endUtc), [secondsToMs(1)]);
  }
}

function hasPassed(instant: Date): boolean {
  return isAfter(new Date(), instant);
}

/**
 * Tells once, a millisecond late, so that the instant has passed. Timers stand still while a phone sleeps: after it they are
 * set anew. An appointment without an end has an invalid date there, which never comes.
 */
function justAfter(instant: Date): Observable<unknown> {
  return fromEvent(document, 'visibilitychange').pipe(
    startWith(null),
    switchMap(() => {
      const delay = Math.max(0, instant.getTime() + 1 - Date.now());
      return delay <= longestDelayMs ? timer(delay) : NEVER;
    }),
    take(1),
  );
}
