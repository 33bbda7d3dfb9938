import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import {
  catchError,
  defer,
  filter,
  firstValueFrom,
  forkJoin,
  from,
  fromEvent,
  map,
  merge,
  type Observable,
  of,
  retry,
  Subject,
  switchMap,
  take,
  tap,
  throwError,
  timeout,
} from 'rxjs';
import type { AppointmentDto, AppointmentRecord } from '../../../api/portal/appointment';
import { EventManagementService } from '../../../api/telehealth/event-management-service';
import {
  type JoinSessionResponse,
  SessionEvent,
  type SessionEventRequest,
  type SessionStartedEventData,
} from '../../../api/telehealth/join';
import type { ParticipantSummary } from '../../../api/telehealth/participant';
import { PatientSessionService } from '../../../api/telehealth/patient-session-service';
import type { PatientSessionInfo, SessionSummary } from '../../../api/telehealth/session';
import { isPassing } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { wait } from '../../../base/helpers/wait';
import { EmbeddedBrowserService } from '../../../base/native/embedded-browser-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths, isVisit } from '../../../core/routes/app-route-paths';
import { whenLeft } from '../../../core/routes/when-left';
import { AuthService } from '../../../core/session/auth-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { AppointmentService } from '../../appointments/list/appointment-service';
import { buildAppointmentIdentifier } from './build-appointment-identifier';
import { hasHostStarted } from './has-host-started';
import { retryEvent } from './lost-answers';
import { clearMeetingEvents } from './meeting-events';
import { type Authorization, SessionAuthorizer } from './session-authorizer';
import { TelehealthActions } from './telehealth-actions';
import { TelehealthStore } from './telehealth-store';

/** How long a patient who leaves a visit waits for a new token. */
const timeoutMs = 3000;

/** Waits until the phone is online again. If it is online, the failure is final. */
function untilOnline(failure: unknown): Observable<unknown> {
  return navigator.onLine ? throwError(() => failure) : fromEvent(window, 'online');
}

/** Finds, creates, joins and leaves the patient's visits. */
@Injectable({ providedIn: 'root' })
export class PatientTelehealthSessionService {
  private readonly patientSessions = inject(PatientSessionService);
  private readonly eventManagementService = inject(EventManagementService);
  private readonly sessionAuthorizer = inject(SessionAuthorizer);
  private readonly appointmentService = inject(AppointmentService);
  private readonly authService = inject(AuthService);
  private readonly userContext = inject(UserContextService);
  private readonly store = inject(TelehealthStore);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly logger = inject(AppLogger);

  readonly checkinRoute = 'checkin';
  readonly checkinFullRoute = appRoutePaths.checkIn.slice(1);
  /** The data to enter the visit last created here. Use `roomOf`: the patient may have given that visit up. */
  readonly room$ = new UntilSignOut<JoinSessionResponse | null>(() => null);
  /** The session last loaded. */
  readonly sessionInfo$ = new UntilSignOut<PatientSessionInfo | null>(() => null);
  /** The running visit that the patient knows of: it was announced, or they have met the provider in it. */
  knownSessionId: string | null = null;
  private readonly sessionUpdatedSubject$ = new Subject<void>();

  constructor() {
    inject(SessionTokens).signedOut$.subscribe(() => {
      this.forgetVisit();
    });
  }

  // ---------- finding visits ----------

  /** Only visits whose provider is there. */
  getActiveSessions(pageSize = 1): Observable<{ items: SessionSummary[] }> {
    return this.userContext
      .forPatient((patientUid) =>
        this.patientSessions.v1PatientsPatientUidSessionsGet(patientUid, true, null, 1, pageSize),
      )
      .pipe(
        map(({ items }) => items ?? []),
        switchMap((items) => {
          const questions = items.map(({ id }) =>
            this.isProviderStarted(id).pipe(
              // Refusals concern old sessions. A passing failure may concern the running one, and fails the whole list.
              catchError((failure: unknown) => (isPassing(failure) ? throwError(() => failure) : of(false))),
            ),
          );
          const hasStarted$ = questions.length > 0 ? forkJoin(questions) : of([]);
          return hasStarted$.pipe(map((hasStarted) => ({ items: items.filter((_, at) => hasStarted[at]) })));
        }),
      );
  }

  getSessionInfo(sessionId: string): Observable<PatientSessionInfo> {
    return this.userContext
      .forPatient((patientUid) => this.patientSessions.v1PatientsPatientUidSessionsSessionIdGet(sessionId, patientUid))
      .pipe(
        tap((info) => {
          this.sessionInfo$.next(info);
        }),
      );
  }

  /** @uncalled */
  getSessionEvents(sessionId: string): Observable<unknown[]> {
    return this.eventManagementService.v1SessionsSessionIdEventsGet(sessionId).pipe(map(({ items }) => items ?? []));
  }

  getSessionParticipantSummary(sessionId: string): Observable<ParticipantSummary[]> {
    return this.eventManagementService
      .v1SessionsSessionIdEventsAllGet(sessionId)
      .pipe(map(({ participants }) => participants ?? []));
  }

  isProviderStarted(sessionId: string): Observable<boolean> {
    return this.getSessionParticipantSummary(sessionId).pipe(map(hasHostStarted));
  }

  isChatEnabled(sessionId: string): Observable<boolean> {
    return this.getSessionParticipantSummary(sessionId).pipe(
      map((participants) => participants.some(({ isHost, enabledChat }) => isHost && enabledChat)),
    );
  }

  sessionStartedOrEnded(): void {
    this.sessionUpdatedSubject$.next();
  }

  sessionUpdated$(): Observable<void> {
    return this.sessionUpdatedSubject$.asObservable();
  }

  // ---------- entering a visit ----------

  createTelehealthSession(wanted: {
    appointment: AppointmentDto;
    closeCurrentSession: boolean;
  }): Observable<PatientSessionInfo> {
    const { appointment, closeCurrentSession } = wanted;
    const body = {
      createSessionRequest: {
        appointmentRid: appointment.rid,
        isGroup: !!appointment.groupId,
        closeOpenSessions: closeCurrentSession,
      },
      appointmentIdentifier: buildAppointmentIdentifier(appointment),
    };
    return this.userContext
      .forPatient((patientUid) => this.patientSessions.v1PatientsPatientUidSessionsPost(body, patientUid))
      .pipe(
        switchMap((sessionId) => this.joinSession(sessionId)),
        tap((room) => {
          this.room$.next(room);
        }),
        switchMap(({ sessionId }) => this.getSessionInfo(sessionId)),
      );
  }

  /** The data to enter this visit, if the patient has joined it already. */
  roomOf(sessionId: string): JoinSessionResponse | null {
    return this.room$.value?.sessionId === sessionId ? this.room$.value : null;
  }

  /** Emits true if the patient may go in now, and nothing if video visits aren't for this patient. */
  validateTelehealthSession(sessionId: string): Observable<Authorization> {
    return this.sessionAuthorizer.isTelehealthEnabled().pipe(
      filter((isEnabled) => isEnabled),
      switchMap(() => this.getSessionInfo(sessionId)),
      switchMap(() => this.sessionAuthorizer.isAuthorized(sessionId)),
      switchMap((answer) => (answer === true ? of(answer) : this.navigateToCheckInWhenNeeded(sessionId, answer))),
    );
  }

  /** Opens the check-in, then asks again whether the patient may go in. Without a check-in the answer stays no. */
  navigateToCheckInWhenNeeded(sessionId: string, checkInInfo: AppointmentRecord): Observable<Authorization> {
    return defer(() => this.overlays.leaveAll()).pipe(
      switchMap((isFree) => (isFree ? this.openCheckIn(checkInInfo) : of(false))),
      switchMap((isCheckedIn) => (isCheckedIn ? this.sessionAuthorizer.isAuthorized(sessionId) : of(checkInInfo))),
    );
  }

  sendRequestJoinSession(sessionId: string): Observable<unknown> {
    return this.userContext.forPatient((patientUid) =>
      this.patientSessions.v1PatientsPatientUidSessionsSessionIdRequestsPost(sessionId, patientUid),
    );
  }

  joinSession(sessionId: string): Observable<JoinSessionResponse> {
    const joining = this.sendEvent(sessionId, { sessionEvent: SessionEvent.Join }).pipe(retryEvent());
    return defer(() => {
      this.logger.log('PatientTelehealthSessionService | join session | sessionId', sessionId);
      return joining;
    });
  }

  meetingStartedEvent(eventData: SessionStartedEventData): Observable<unknown> {
    const { sessionId } = eventData;
    return defer(() => {
      this.logger.log('PatientTelehealthSessionService | start session | sessionId', sessionId);
      return this.sendEvent(sessionId, { sessionEvent: SessionEvent.Start, eventData });
    });
  }

  // ---------- leaving a visit ----------

  leaveSession(sessionId: string): Observable<unknown> {
    return defer(() => {
      this.logger.log('PatientTelehealthSessionService | leave session | sessionId', sessionId);
      return this.sendEvent(sessionId, { sessionEvent: SessionEvent.Leave });
    });
  }

  leaveSessionNoError(sessionId: string): Observable<unknown> {
    return this.leaveSession(sessionId).pipe(catchError(() => of(null)));
  }

  /**
   * Leads patients home, with a new token if there is a connection. All others are signed out. Whoever has tapped a link
   * meanwhile stays on its page.
   */
  async navigateAwayTelehealthInAppAndResetState(refreshToken: boolean): Promise<void> {
    // Without an answer in time, the patient goes home with the old token.
    const isSignedIn$ = this.authService.refresh().pipe(
      timeout(timeoutMs),
      catchError(() => of(true)),
    );
    const isSignedIn = refreshToken && (await firstValueFrom(isSignedIn$));
    if (await this.hasLeftVisit()) return;
    if (isSignedIn) {
      // Replaces the visit in the browser's history: Back would ask to be let in again.
      const home$ = defer(() => this.navigation.navigateRoot(appRoutePaths.dashboard, { replaceUrl: true }));
      // Tries again once online: after a reload in the visit, the home page's code may not be loaded yet.
      await firstValueFrom(home$.pipe(retry({ delay: untilOnline })));
      this.store.dispatch(TelehealthActions.INIT_MEETING());
    } else {
      await this.authService.logOut(); // shows the sign-in page
    }
  }

  /** Waits while a page opens, which may fail. */
  private async hasLeftVisit(): Promise<boolean> {
    while (this.router.currentNavigation()) await wait(100);
    return !isVisit(this.router.url);
  }

  /** Called on a sign-out. */
  private forgetVisit(): void {
    this.knownSessionId = null;
    clearMeetingEvents();
    this.store.dispatch(TelehealthActions.INIT_MEETING());
  }

  private sendEvent(sessionId: string, event: SessionEventRequest): Observable<JoinSessionResponse> {
    return this.userContext.forPatient((patientUid) =>
      this.patientSessions.v1PatientsPatientUidSessionsSessionIdPut(sessionId, patientUid, event),
    );
  }

  /** Emits false if the patient doesn't check in. */
  private openCheckIn(checkInInfo: AppointmentRecord): Observable<boolean> {
    const appointment = this.appointmentService.getParsedAppointment(checkInInfo);
    const { appointmentCustomId } = appointment;
    const checkInPage = `/${this.checkinFullRoute}/${appointmentCustomId}`;
    // Replaces a payment page, which would open again for the copay with its old amount.
    const replaceUrl = [this.checkinRoute, appRoutePaths.payment].some((page) => this.router.url.includes(page));
    const isCheckedIn$ = merge(
      this.appointmentService.checkInSucceededSubject.pipe(
        filter((id) => id === appointmentCustomId),
        map(() => true),
      ),
      whenLeft(this.router, checkInPage, appRoutePaths.payment).pipe(map(() => false)),
    );
    return from(this.navigation.navigateForward(checkInPage, { replaceUrl, info: appointment })).pipe(
      tap((isThere) => {
        if (isThere) this.browser.phoneWindow()?.close(); // that window would cover the check-in
      }),
      switchMap(() => isCheckedIn$),
      take(1),
    );
  }
}
