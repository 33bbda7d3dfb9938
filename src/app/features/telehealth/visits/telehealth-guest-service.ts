/*
 * Lets a guest take part in a visit with nothing but a link. `getToken` exchanges the link for a
 * token and saves both, and `renew` later repeats the request from the saved link. The lobby's
 * questions, about the appointment and whether a visit can be joined, start from the link's
 * information. Joining, asking to be let in and sending logs need the session's id, and the first
 * two also the guest's id and name.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { catchError, defer, firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { PortalAuthenticationApi } from '../../../api/portal/portal-authentication-api';
import type { GuestTokenRequest, PatientPortalInfoDto } from '../../../api/portal/sign-in';
import type { TelehealthEventRecord } from '../../../api/telehealth/event-log';
import { EventManagementService } from '../../../api/telehealth/event-management-service';
import type { GuestLinkInfo, GuestLobbyAppointment, GuestSession } from '../../../api/telehealth/guest';
import { GuestAccessService } from '../../../api/telehealth/guest-access-service';
import { GuestSessionService } from '../../../api/telehealth/guest-session-service';
import type { JoinSessionResponse } from '../../../api/telehealth/join';
import type { ParticipantSummary } from '../../../api/telehealth/participant';
import { SessionTimedOutError } from '../../../base/errors/errors';
import { readDate } from '../../../base/helpers/date-helpers';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { ExistingConnections } from '../../../core/session/existing-connections';
import { GuestPass } from '../../../core/session/guest-pass';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { hasHostStarted } from './has-host-started';
import { isLinkRefused } from './is-link-refused';

/** What a guest is told of the appointment. */
export type LobbyAppointment = Pick<
  AppointmentDto,
  'appointmentCustomId' | 'rid' | 'provider' | 'facilityName' | 'startUtc' | 'isTelehealthService' | 'countdown'
>;

/** Everything that a guest does. Guests have no account, only the practice's link. */
@Injectable({ providedIn: 'root' })
export class TelehealthGuestService extends GuestPass {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly links = inject(GuestAccessService);
  private readonly guestSessions = inject(GuestSessionService);
  private readonly events = inject(EventManagementService);
  private readonly tokens = inject(SessionTokens);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);
  private readonly connections = inject(ExistingConnections);
  private readonly signOut = inject(SignOut);
  private readonly navigation = inject(NavController);

  /** Identifies the guest to the servers until the app is closed. */
  readonly guestId = crypto.randomUUID();

  getPratice(practiceRoute: string): Observable<PatientPortalInfoDto> {
    return this.authentication.v1OauthGetPatientPortalGet(practiceRoute);
  }

  /**
   * Signs the guest in by the link, in place of anybody else on this phone. The same guest stays signed in: the lobby
   * asks again after each question of the phone, when the guest may be on the way into the visit.
   */
  getToken(linkId: string, routeName: string, guestId = ''): Observable<null> {
    // An empty id falls back to this service's own, so a caller that has no id yet can leave it
    // out.
    const link: GuestTokenRequest = { linkId, routeName, guestId: guestId || this.guestId };
    // The token is requested before anybody is signed out. If the link is refused or the request
    // fails, the earlier session stays as it was.
    return this.authentication.v1OauthGuestTokenPost(link).pipe(
      switchMap(({ token }) =>
        (this.isSignedIn(link) ? of(null) : this.endEarlierSession()).pipe(
          map(() => {
            // Must come after the earlier session has ended, as the sign-out would otherwise
            // remove the new token too.
            this.tokens.store({ token });
            // `renew` sends this very request again, and `isSignedIn` compares the next one with
            // it. Without it a guest couldn't get another token.
            this.storage.write(StorageHelper.guestLinkKey, link);
            return null;
          }),
        ),
      ),
    );
  }

  /**
   * Emits true or fails, but never emits false. The saved link is read on subscription, so a retry
   * uses whatever link is stored by then.
   */
  renew(): Observable<boolean> {
    return defer(() => {
      const link = this.storage.read(StorageHelper.guestLinkKey);
      // Without a saved link there is nothing to renew with, which is reported like an expired
      // session.
      if (!link) throw new SessionTimedOutError();
      return this.authentication.v1OauthGuestTokenPost(link);
    }).pipe(
      map(({ token }) => {
        this.tokens.store({ token });
        return true;
      }),
      catchError((failure: unknown) => {
        // A refused link, for example status 410, can't be used again and ends the session. Other
        // failures, such as 429 or no connection, are passed on unchanged so that callers can tell
        // them apart and try again.
        throw isLinkRefused(failure) ? new SessionTimedOutError() : failure;
      }),
    );
  }

  /** Signs the guest out. If the link was refused, a patient who is still signed in stays signed in. */
  async leave(): Promise<void> {
    // The check protects a patient: after a refused link `getToken` hasn't replaced their session,
    // and an unconditional sign-out would end it.
    if (this.userContext.isGuest) await firstValueFrom(this.signOut.start(false));
  }

  getAppointment(linkId: string): Observable<LobbyAppointment> {
    return this.getTelehealthGuestLinkInfo(linkId).pipe(
      map(({ guestLobbyAppointment }) => toLobbyAppointment(guestLobbyAppointment)),
    );
  }

  /**
   * Nothing is cached here: each subscription asks the service anew, so repeated calls notice a
   * visit that was created in the meantime.
   */
  getTelehealthGuestLinkInfo(linkId: string): Observable<GuestLinkInfo> {
    return this.links.v1GuestAccessLinkIdGet(linkId);
  }

  /** Null until the provider has started the visit. */
  getActiveSession(linkId: string): Observable<GuestSession | null> {
    // Asks two questions in turn: which session belongs to the link, then whether its host has
    // started. A failure of the first reaches the caller. A failure of the second looks like a
    // provider who isn't there yet, so the result is null and the caller can simply ask again.
    return this.getTelehealthGuestLinkInfo(linkId).pipe(
      switchMap(({ telehealthSession: session }) =>
        session ? this.isProviderStarted(session.id).pipe(map((isStarted) => (isStarted ? session : null))) : of(null),
      ),
    );
  }

  isProviderStarted(sessionId: string): Observable<boolean> {
    return this.getParticipantsSummary(sessionId).pipe(map(hasHostStarted));
  }

  /** Empty also if the request fails. */
  getParticipantsSummary(sessionId: string): Observable<ParticipantSummary[]> {
    return this.events.v1SessionsSessionIdEventsAllGet(sessionId).pipe(
      map(({ participants }) => participants ?? []),
      catchError(() => of([])),
    );
  }

  /**
   * Everything the visit page needs travels in the query parameters. All five arguments are
   * strings, so the compiler won't notice two that are swapped.
   */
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

  /**
   * The name comes before the id here, but the id goes into the request's path and the name into
   * its body. Keep the order in mind when calling this or `sendRequestJoinSession`.
   */
  joinSession(sessionId: string, guestName: string, guestId: string): Observable<JoinSessionResponse> {
    return this.guestSessions.v1GuestGuestIdSessionsSessionIdPut(sessionId, guestId, { guestName });
  }

  sendRequestJoinSession(sessionId: string, guestName: string, guestId: string): Observable<unknown> {
    return this.guestSessions.v1GuestGuestIdSessionsSessionIdRequestPost(sessionId, guestId, { guestName });
  }

  sendEvents(sessionId: string, logs: TelehealthEventRecord[]): Observable<unknown> {
    return this.events.v1SessionsSessionIdLogsPost(sessionId, { logs });
  }

  /** Whether this very guest is signed in by this link. After a reload the guest has another id. */
  private isSignedIn({ linkId, guestId }: GuestTokenRequest): boolean {
    const link = this.storage.read(StorageHelper.guestLinkKey);
    // All three conditions are needed. A saved link may outlast the guest's session, so it proves
    // nothing once a patient has signed in; and the same link opened under another guest id is a
    // different participant.
    return this.userContext.isGuest && link?.linkId === linkId && link.guestId === guestId;
  }

  private endEarlierSession(): Observable<unknown> {
    // The connections are cleared first, and the sign-out starts once that has emitted. `defer`
    // keeps both from happening before somebody subscribes.
    return defer(() => this.connections.clear()).pipe(switchMap(() => this.signOut.start(false)));
  }
}

/**
 * Reduces the server's answer to what the lobby shows and renames the provider and the start. The
 * start must be a readable date: `toISOString` throws on an invalid one, which makes
 * `getAppointment` fail. The countdown is in calendar days of the device's time zone and turns
 * negative once the day has passed, so yesterday gives -1.
 */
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
