import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { catchError, concat, last, map, type Observable, of, switchMap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import type { PatientPortalInfoDto } from '../../../api/portal/sign-in';
import { EventManagementService } from '../../../api/telehealth/event-management-service';
import type { TelehealthEventRecord } from '../../../api/telehealth/event-log';
import type { GuestLinkInfo, GuestLobbyAppointment, GuestSession } from '../../../api/telehealth/guest';
import { GuestAccessService } from '../../../api/telehealth/guest-access-service';
import { GuestSessionService } from '../../../api/telehealth/guest-session-service';
import type { JoinSessionResponse } from '../../../api/telehealth/join';
import type { ParticipantSummary } from '../../../api/telehealth/participant';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { readDate } from '../../../shared/helpers/read-date';
import { hasHostStarted } from '../visits/has-host-started';

/** What a guest is told of the appointment that the link belongs to. */
export type LobbyAppointment = Pick<
  AppointmentDto,
  'appointmentCustomId' | 'rid' | 'provider' | 'facilityName' | 'startUtc' | 'isTelehealthService' | 'countdown'
>;

/** Everything that somebody without an account does: the practice's link is all they have. */
@Injectable({ providedIn: 'root' })
export class TelehealthGuestService {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly links = inject(GuestAccessService);
  private readonly guestSessions = inject(GuestSessionService);
  private readonly events = inject(EventManagementService);
  private readonly storage = inject(StorageHelper);
  private readonly navigation = inject(NavController);

  /** Names the guest to the servers until the app is closed. */
  readonly guestId = crypto.randomUUID();

  getPratice(practiceRoute: string): Observable<PatientPortalInfoDto> {
    return this.authentication.v1OauthGetPatientPortalGet(practiceRoute);
  }

  /** From then on the app is signed in as this guest, and nobody else. */
  getToken(linkId: string, routeName: string, guestId = ''): Observable<null> {
    return this.authentication.v1OauthGuestTokenPost({ linkId, routeName, guestId: guestId || this.guestId }).pipe(
      switchMap(({ token }) =>
        concat(
          this.storage.remove(StorageHelper.refreshTokenKey),
          this.storage.remove(StorageHelper.tokenKey),
          this.storage.store(StorageHelper.tokenKey, token),
        ),
      ),
      last(),
      map(() => null),
    );
  }

  getAppointment(linkId: string): Observable<LobbyAppointment> {
    return this.getTelehealthGuestLinkInfo(linkId).pipe(
      map(({ guestLobbyAppointment }) => toLobbyAppointment(guestLobbyAppointment)),
    );
  }

  getTelehealthGuestLinkInfo(linkId: string): Observable<GuestLinkInfo> {
    return this.links.v1GuestAccessLinkIdGet(linkId);
  }

  /** Null until the provider is there. */
  getActiveSession(linkId: string): Observable<GuestSession | null> {
    return this.getTelehealthGuestLinkInfo(linkId).pipe(
      switchMap(({ telehealthSession: session }) =>
        session ? this.isProviderStarted(session.id).pipe(map((isStarted) => (isStarted ? session : null))) : of(null),
      ),
    );
  }

  isProviderStarted(sessionId: string): Observable<boolean> {
    return this.getParticipantsSummary(sessionId).pipe(map(hasHostStarted));
  }

  /** Nobody, when it can't be told. */
  getParticipantsSummary(sessionId: string): Observable<ParticipantSummary[]> {
    return this.events.v1SessionsSessionIdEventsAllGet(sessionId).pipe(
      map(({ participants }) => participants),
      catchError(() => of([])),
    );
  }

  async navigateToTelehealthInApp(
    guestId: string,
    linkId: string,
    practiceRoute: string,
    providerName: string,
    sessionId: string,
  ): Promise<void> {
    await this.navigation.navigateRoot(appRoutePaths.telehealth, {
      animationDirection: 'forward',
      queryParams: { sessionId, returnUrl: appRoutePaths.login, guestId, practiceRoute, linkId, providerName },
    });
  }

  joinSession(sessionId: string, guestName: string, guestId: string): Observable<JoinSessionResponse> {
    return this.guestSessions.v1GuestGuestIdSessionsSessionIdPut(sessionId, guestId, { guestName });
  }

  /** Asks the provider to let the guest in. */
  sendRequestJoinSession(sessionId: string, guestName: string, guestId: string): Observable<unknown> {
    return this.guestSessions.v1GuestGuestIdSessionsSessionIdRequestPost(sessionId, guestId, { guestName });
  }

  sendEvents(sessionId: string, logs: TelehealthEventRecord[]): Observable<unknown> {
    return this.events.v1SessionsSessionIdLogsPost(sessionId, { logs });
  }
}

function toLobbyAppointment({ providerName, start, ...appointment }: GuestLobbyAppointment): LobbyAppointment {
  const { rid, facilityName, isTelehealthService } = appointment;
  const startsAt = readDate(start);
  return {
    appointmentCustomId: '',
    rid,
    provider: providerName,
    facilityName,
    startUtc: startsAt.toISOString(),
    isTelehealthService,
    countdown: differenceInCalendarDays(startsAt, new Date()),
  };
}
