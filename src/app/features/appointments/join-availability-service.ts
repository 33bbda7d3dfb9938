/*
 * Works out whether a patient can join an appointment's visit now, and keeps the answer up to
 * date. A running visit takes precedence over check-in and clock; without one, both decide. A
 * telehealth appointment also needs a provider who may hold visits, while other appointments have
 * a button only as long as a visit runs. All subscribers share one stream of active sessions: each
 * asks through `questions$` on arrival, and news of a visit makes the stream ask by itself.
 */
import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  defer,
  EMPTY,
  exhaustMap,
  map,
  merge,
  type Observable,
  of,
  share,
  startWith,
  Subject,
  switchMap,
} from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import type { PatientSessionInfo } from '../../api/telehealth/session';
import { TelehealthProvidersService } from '../../api/telehealth/telehealth-providers-service';
import { secondsToMs } from '../../base/helpers/date-helpers';
import { ThrottledRequestCache } from '../../core/requests/throttled-request-cache';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { TelehealthFeatureFlagService } from '../telehealth/flags/telehealth-feature-flag-service';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import { SessionAuthorizer } from '../telehealth/visits/session-authorizer';
import { allTelehealthProvidersAllowed } from '../telehealth/visits/telehealth-constants';
import { JoinTimingService } from './list/join-timing-service';
import { maxLengthForAppointments } from './list/max-length-for-appointments';

/** What the join button of an appointment does now. */
export interface JoinAvailability {
  visible: boolean;
  disabled: boolean;
  /** The running visit. If there is none, the button starts one. */
  telehealthSession?: PatientSessionInfo;
  /** Also true if the practice has no self check-in. */
  checkedIn?: boolean;
  isPassedEndTime?: boolean;
}

@Injectable({ providedIn: 'root' })
export class JoinAvailabilityService {
  private readonly timing = inject(JoinTimingService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly sessionAuthorizer = inject(SessionAuthorizer);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly flags = inject(TelehealthFeatureFlagService);
  private readonly telehealthProviders = inject(TelehealthProvidersService);

  /**
   * An answer without `items` counts as an empty list, so no provider passes then.
   */
  private readonly telehealthProviderUidsCache = new ThrottledRequestCache(
    () => this.telehealthProviders.v1TelehealthProvidersIdsGet().pipe(map(({ items }) => items ?? [])),
    secondsToMs(10),
  );

  /**
   * Each new subscriber asks here. `exhaustMap` ignores a question while a request is under way,
   * as its answer will reach the new subscriber too. When a visit starts or ends, `switchMap`
   * drops that request and `startWith` sends a new one at once, since the old answer might lack
   * the change.
   */
  private readonly questions$ = new Subject<undefined>();
  /** Serves all appointments with one request, repeated when a visit starts or ends. */
  private readonly activeSessions$ = this.sessions.sessionUpdated$().pipe(
    map(() => this.questions$.pipe(startWith(undefined))),
    startWith(this.questions$.asObservable()),
    switchMap((questions$) =>
      questions$.pipe(exhaustMap(() => this.sessions.getActiveSessions(maxLengthForAppointments))),
    ),
    share(),
  );

  /** Null: there is nothing to join. */
  getJoinAvailability(appointment: AppointmentDto | null | undefined): Observable<JoinAvailability | null> {
    if (!appointment) return of(null);
    return this.sessionAuthorizer
      .isTelehealthEnabled()
      .pipe(switchMap((isEnabled) => (isEnabled ? this.followAppointment(appointment) : of(null))));
  }

  isCheckedInOrSimilar({ hasPatientCheckedIn }: AppointmentDto): Observable<boolean> {
    return this.practiceConfig
      .practiceConfigCache$()
      .pipe(map(({ enableSelfCheckIn }) => !enableSelfCheckIn || !!hasPatientCheckedIn));
  }

  getJoinAvailabilityWhenNoSessionAvailable(appointment: AppointmentDto): Observable<JoinAvailability> {
    const { startUtc, endUtc } = appointment;
    return this.isCheckedInOrSimilar(appointment).pipe(
      map((checkedIn) => {
        const isPassedEndTime = this.timing.isAppointmentEnded(startUtc, endUtc);
        // An appointment from 10:00 to 10:50 without a check-in is hidden at 9:50, with
        // `isPassedEndTime` false. With a check-in it is shown, but disabled until the timing
        // service lets patients join.
        if (!checkedIn || isPassedEndTime) return { visible: false, disabled: true, checkedIn, isPassedEndTime };
        return { visible: true, disabled: !this.timing.isAppointmentAbleToJoin(startUtc), checkedIn };
      }),
    );
  }

  /** Whether the provider may hold video visits: some practices limit them. */
  isProviderTelehealthPermissionSatisfied(providerUid: string | null | undefined): Observable<boolean> {
    return this.flags.hasEnableCheckProviderTelehealthPermission().pipe(
      switchMap((isChecked) => (isChecked ? this.practiceConfig.practiceConfigCache$() : of(null))),
      switchMap((configuration) => {
        // No configuration means that the flag asks for no check, so neither the settings nor the
        // list of providers is loaded.
        if (!configuration || configuration.allowedTelehealthProviders === allTelehealthProvidersAllowed)
          return of(true);
        return this.telehealthProviderUidsCache.get().pipe(map((uids) => uids.includes(providerUid ?? '')));
      }),
    );
  }

  /** Emits again when a visit starts or ends. */
  getAssociatedSession(appointmentRid: number): Observable<PatientSessionInfo | null> {
    const ask$ = defer(() => {
      this.questions$.next(undefined);
      return EMPTY;
    });
    // The order counts: `ask$` fires while it is being subscribed to, and `questions$` keeps
    // nothing for latecomers, so the shared stream must be listening already. `share` doesn't
    // replay answers either, which is why each subscriber has to ask.
    return merge(this.activeSessions$, ask$).pipe(
      map(({ items }) => items.find((session) => session.appointmentRid === appointmentRid)),
      switchMap((session) => (session ? this.sessions.getSessionInfo(session.id) : of(null))),
    );
  }

  private followAppointment(appointment: AppointmentDto): Observable<JoinAvailability | null> {
    const session$ = this.getAssociatedSession(appointment.rid);
    // Clock, check-in and provider play no part here: the button depends on the visit alone.
    if (!appointment.isTelehealthService) return session$.pipe(map((session) => session && joining(session)));
    // The clock takes part so that the answer is worked out anew when the waiting room opens or
    // the appointment ends. Each `switchMap` drops what is still open for the older state.
    return combineLatest([session$, this.timing.nowAndAtEventChange(appointment)]).pipe(
      switchMap(([session]) =>
        session ? of(joining(session)) : this.getJoinAvailabilityWhenNoSessionAvailable(appointment),
      ),
      switchMap((availability) =>
        availability.visible ? this.checkProvider(appointment, availability) : of(availability),
      ),
    );
  }

  /**
   * Called for visible answers only, so it can hide a button but never bring one back. It applies
   * to a running visit too.
   */
  private checkProvider({ providerUid }: AppointmentDto, availability: JoinAvailability): Observable<JoinAvailability> {
    return this.isProviderTelehealthPermissionSatisfied(providerUid).pipe(
      map((visible) => ({ ...availability, visible })),
    );
  }
}

/**
 * Leaves out `checkedIn` and `isPassedEndTime`, which aren't looked up while a visit runs.
 */
function joining(telehealthSession: PatientSessionInfo): JoinAvailability {
  return { visible: true, disabled: false, telehealthSession };
}
