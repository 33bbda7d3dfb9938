import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import {
  BehaviorSubject,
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
  skip,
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
import type { PatientSessionInfo, SessionListPage } from '../../../api/telehealth/session';
import { isPassing } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { EmbeddedBrowserService } from '../../../base/native/embedded-browser-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { whenLeft } from '../../../core/routes/when-left';
import { AuthService } from '../../../core/session/auth-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { AppointmentService } from '../../home/appointments/appointment-service';
import { buildAppointmentIdentifier } from './build-appointment-identifier';
import { hasHostStarted } from './has-host-started';
import { retryEvent } from './lost-answers';
import { clearMeetingEvents } from './meeting-events';
import { type Authorization, SessionAuthorizer } from './session-authorizer';
import { TelehealthActions } from './telehealth-actions';
import { TelehealthStore } from './telehealth-store';

/** With a new token on the way home. */
const patienceMs = 3000;

/** With a line another try makes no sense. */
function untilOnline(failure: unknown): Observable<unknown> {
  return navigator.onLine ? throwError(() => failure) : fromEvent(window, 'online');
}

/** The visits of whoever is signed in: finds, creates, joins and leaves them. */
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
  readonly checkinFullRoute = 'app/pages/appointments/checkin';
  /** The way into the visit last created here. Take it with `roomOf`: the patient may have given that visit up. */
  readonly room$ = new BehaviorSubject<JoinSessionResponse | null>(null);
  /** Of the session last read. */
  readonly sessionInfo$ = new BehaviorSubject<PatientSessionInfo | null>(null);
  /** The running visit that the patient knows of: it was announced, or they have met the provider in it. */
  knownSessionId: string | null = null;
  private readonly sessionUpdatedSubject$ = new Subject<void>();

  constructor() {
    const signOuts$ = this.authService.loggedInStatus$.pipe(
      skip(1), // how it was before
      filter((isLoggedIn) => isLoggedIn === false),
    );
    signOuts$.subscribe(() => {
      this.forgetVisit();
    });
  }

  // Which visits there are

  /** Only those whose provider is there. */
  getActiveSessions(pageSize = 1): Observable<SessionListPage> {
    return this.userContext
      .forPatient((patientUid) =>
        this.patientSessions.v1PatientsPatientUidSessionsGet(patientUid, true, null, 1, pageSize),
      )
      .pipe(
        switchMap(({ items }) => {
          const questions = items.map(({ id }) =>
            this.isProviderStarted(id).pipe(
              // Of some old sessions the practice tells nothing. An answer that got lost may be about the one that runs.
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

  getSessionEvents(sessionId: string): Observable<unknown[]> {
    return this.eventManagementService.v1SessionsSessionIdEventsGet(sessionId).pipe(map(({ items }) => items));
  }

  getSessionParticipantSummary(sessionId: string): Observable<ParticipantSummary[]> {
    return this.eventManagementService
      .v1SessionsSessionIdEventsAllGet(sessionId)
      .pipe(map(({ participants }) => participants));
  }

  isProviderStarted(sessionId: string): Observable<boolean> {
    return this.getSessionParticipantSummary(sessionId).pipe(map(hasHostStarted));
  }

  isChatEnabled(sessionId: string): Observable<boolean> {
    return this.getSessionParticipantSummary(sessionId).pipe(
      map((participants) => participants.some(({ isHost, enabledChat }) => isHost && enabledChat)),
    );
  }

  /** Called by whoever hears it from the hub. */
  sessionStartedOrEnded(): void {
    this.sessionUpdatedSubject$.next();
  }

  sessionUpdated$(): Observable<void> {
    return this.sessionUpdatedSubject$.asObservable();
  }

  // Into a visit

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

  /** The way into this visit, if the patient has joined it already. */
  roomOf(sessionId: string): JoinSessionResponse | null {
    return this.room$.value?.sessionId === sessionId ? this.room$.value : null;
  }

  /** True: the patient may go in. Any other answer: not now. It ends without one when video visits aren't for this patient. */
  validateTelehealthSession(sessionId: string): Observable<Authorization> {
    return this.sessionAuthorizer.isTelehealthEnabled().pipe(
      filter((isEnabled) => isEnabled),
      switchMap(() => this.getSessionInfo(sessionId)),
      switchMap(() => this.sessionAuthorizer.isAuthorized(sessionId)),
      switchMap((answer) => (answer === true ? of(answer) : this.navigateToCheckInWhenNeeded(sessionId, answer))),
    );
  }

  /** Asks again after the check-in. When the patient leaves without it, the answer stays no, so that the join button works again. */
  navigateToCheckInWhenNeeded(sessionId: string, checkInInfo: AppointmentRecord): Observable<Authorization> {
    return defer(() => this.overlays.leaveAll()).pipe(
      switchMap((isFree) => (isFree ? this.openCheckIn(checkInInfo) : of(false))),
      switchMap((isCheckedIn) => (isCheckedIn ? this.sessionAuthorizer.isAuthorized(sessionId) : of(checkInInfo))),
    );
  }

  /** Asks the provider to let the patient in. */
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

  // Out of it

  leaveSession(sessionId: string): Observable<unknown> {
    return defer(() => {
      this.logger.log('PatientTelehealthSessionService | leave session | sessionId', sessionId);
      return this.sendEvent(sessionId, { sessionEvent: SessionEvent.Leave });
    });
  }

  leaveSessionNoError(sessionId: string): Observable<unknown> {
    return this.leaveSession(sessionId).pipe(catchError(() => of(null)));
  }

  /** Patients go home with a fresh token, or with the old one if there is no connection; all others are signed out. */
  async navigateAwayTelehealthInAppAndResetState(refreshToken: boolean): Promise<void> {
    // On a dead line the exchange goes on without the patient.
    const isSignedIn$ = this.authService.refresh().pipe(
      timeout(patienceMs),
      catchError(() => of(true)),
    );
    if (refreshToken && (await firstValueFrom(isSignedIn$))) {
      // In the visit's place: the browser's Back would ask to be let in again.
      const home$ = defer(() => this.navigation.navigateRoot(appRoutePaths.dashboard, { replaceUrl: true }));
      // A browser that went straight back into the visit may still lack the page's code, and have no line for it.
      await firstValueFrom(home$.pipe(retry({ delay: untilOnline })));
      this.store.dispatch(TelehealthActions.INIT_MEETING());
    } else {
      await this.authService.logOut(); // shows the sign-in page
    }
  }

  /** The next one to sign in on this phone may be somebody else. */
  private forgetVisit(): void {
    this.room$.next(null);
    this.sessionInfo$.next(null);
    this.knownSessionId = null;
    clearMeetingEvents();
    this.store.dispatch(TelehealthActions.INIT_MEETING());
  }

  private sendEvent(sessionId: string, event: SessionEventRequest): Observable<JoinSessionResponse> {
    return this.userContext.forPatient((patientUid) =>
      this.patientSessions.v1PatientsPatientUidSessionsSessionIdPut(sessionId, patientUid, event),
    );
  }

  /** False when the patient leaves it undone. */
  private openCheckIn(checkInInfo: AppointmentRecord): Observable<boolean> {
    const appointment = this.appointmentService.getParsedAppointment(checkInInfo);
    const { appointmentCustomId } = appointment;
    const checkInPage = `/${this.checkinFullRoute}/${appointmentCustomId}`;
    // A payment page below would open again for the copay, with what it was for before.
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
        if (isThere) this.browser.phoneWindow()?.close(); // it would lie over the check-in
      }),
      switchMap(() => isCheckedIn$),
      take(1),
    );
  }
}
