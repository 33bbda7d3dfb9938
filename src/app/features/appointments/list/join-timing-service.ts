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
import { TelehealthFeatureFlagService } from '../../telehealth/flags/telehealth-feature-flag-service';

/** A visit can be joined this long before it starts, unless the practice says otherwise. */
const defaultPreSessionWaitingRoomMinutes = 5;

/** The longest delay of a browser's timer: with a longer one it fires at once. */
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
        // Back to the default where unset: an earlier patient's practice may have set a duration.
        const waitingRoomDuration = isOn ? preSessionWaitingRoomDurationInMinutes : undefined;
        this.preSessionWaitingRoomDuration = waitingRoomDuration ?? defaultPreSessionWaitingRoomMinutes;
        this.minimumDuration = minimumDurationInMinutes;
        this.durations$.next(this.durations);
        return true;
      }),
    );
  }

  /** One timer for the waiting room's opening and one for the appointment's end, unless past. */
  getTimersForEventChange({ startUtc, endUtc }: AppointmentRecord): Observable<unknown>[] {
    const instants = [this.closingInstant(startUtc, endUtc), this.openingInstant(startUtc)];
    return instants.filter((instant) => !hasPassed(instant)).map(justAfter);
  }

  /** Emits now, when the waiting room opens, at the end, and when the practice's durations change. */
  nowAndAtEventChange(appointment: AppointmentRecord): Observable<unknown> {
    return this.durations$.pipe(
      distinctUntilChanged(),
      switchMap(() => merge(...this.getTimersForEventChange(appointment)).pipe(startWith(null))),
    );
  }

  /** Emits whenever one of these appointments ends or a new day begins. */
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

  /** Emits when a visit's time is over. Times without a zone are UTC. */
  getTimerForAutomaticallyEnd(startUtc: string, endUtc: string): Observable<unknown> {
    return justAfter(this.closingInstant(asUtc(startUtc), asUtc(endUtc)));
  }

  isAppointmentAbleToJoin(startUtc: string): boolean {
    return hasPassed(this.openingInstant(startUtc));
  }

  isAppointmentEnded(startUtc: string, endUtc: string): boolean {
    return hasPassed(this.closingInstant(startUtc, endUtc));
  }

  /** The end of the appointment, or later if the practice gives short ones more time. */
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
 * Emits once, a millisecond late, so that the instant has passed. The timer is set again when a phone wakes up, since it
 * stood still. Never emits for an invalid date, which an appointment without an end has.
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
