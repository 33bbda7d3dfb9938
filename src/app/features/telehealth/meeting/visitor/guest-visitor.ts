import { inject, Injectable } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, defer, EMPTY, map, NEVER, type Observable, of, switchMap, throwError } from 'rxjs';
import type { GuestTokenRequest } from '../../../../api/portal/sign-in';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import { SessionStatusEnum } from '../../../../api/telehealth/session';
import { AuthService } from '../../../../core/session/auth-service';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { isLinkRefused } from '../../visits/is-link-refused';
import { retryEvent } from '../../visits/lost-answers';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import type { TranscriptionConsentService } from '../consent/transcription-consent-service';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { toMeetingName } from './meeting-name';
import { Visitor, type VisitRecord } from './visitor';

/** Stands for an ended visit, of which guests get no data. */
const endedVisit = { id: '', status: SessionStatusEnum.Ended };

/** A visitor without an account, who joins only once the provider agrees. */
@Injectable()
export class GuestVisitor extends Visitor {
  private readonly guests = inject(TelehealthGuestService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly auth = inject(AuthService);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly room = inject(TelehealthStore).selectSignal(TelehealthSelectors.activeSession);
  private readonly storage = inject(StorageHelper);

  /** Put into the page's address by the lobby. */
  private readonly announcedName = inject(ActivatedRoute).snapshot.queryParamMap.get('providerName');

  readonly hasPreview = true;

  /** With the link's end, since all guests on a phone have the same `guestId`. The whole link would let others in. */
  get id(): string {
    const { guestId = '', linkId = '' } = this.link ?? {};
    return `${guestId} ${linkId.slice(-16)}`;
  }

  /** Null once the guest is signed out. */
  private get link(): GuestTokenRequest | null {
    return this.storage.read(StorageHelper.guestLinkKey);
  }

  readSession(): Observable<VisitRecord> {
    return defer(() => {
      if (!this.link) return EMPTY;
      const { guestId, linkId, routeName: practiceRoute } = this.link;
      return this.guests.getTelehealthGuestLinkInfo(linkId).pipe(
        map(({ telehealthSession, guestLobbyAppointment }) => ({
          ...(telehealthSession ?? endedVisit),
          providerName: telehealthSession?.providerName || this.announcedName || guestLobbyAppointment.providerName,
          guestId,
          linkId,
          practiceRoute,
        })),
      );
    });
  }

  sendEvents(sessionId: string): void {
    this.eventLog.sendLogsPeriodically(sessionId, true);
  }

  prepareConsent(consent: TranscriptionConsentService): void {
    if (this.link) consent.initializeForGuest(this.link.guestId);
  }

  /** Always true: the lobby lets no guest in before the provider has started. */
  isProviderStarted(): Observable<boolean> {
    return of(true);
  }

  isReady(): boolean {
    return !!this.room().guestName;
  }

  isExpected(): boolean {
    return false;
  }

  sendRequestJoinSession(sessionId: string): Observable<unknown> {
    const { guestName = '', guestId = '' } = this.room();
    return this.asLongAsLinkWorks(this.guests.sendRequestJoinSession(sessionId, guestName, guestId));
  }

  /**
   * From the third try on sends the name in plain letters, because the meeting's vendor may refuse others. Not sooner: a
   * single failure may come from the network.
   */
  joinSession(sessionId: string): Observable<JoinSessionResponse> {
    const { guestName = '', guestId = '' } = this.room();
    let tries = 0;
    return defer(() => {
      tries++;
      const name = tries < 3 ? guestName : toMeetingName(guestName);
      return this.asLongAsLinkWorks(this.guests.joinSession(sessionId, name, guestId));
    }).pipe(retryEvent());
  }

  /** Sends nothing, nor does `leaveSession`: the practice counts guests by itself. */
  reportStart(): Observable<unknown> {
    return of(null);
  }

  leaveSession(): Observable<unknown> {
    return of(null);
  }

  goAway(): Promise<void> {
    return this.sessions.navigateAwayTelehealthInAppAndResetState(false);
  }

  getFeedback(): void {
    // Guests aren't asked how it went.
  }

  /** After a refusal tries the link again. If that is refused, too, the app starts anew in the lobby, which says so. */
  private asLongAsLinkWorks<T>(request$: Observable<T>): Observable<T> {
    return request$.pipe(
      catchError((failure: unknown) => {
        const works$ = isLinkRefused(failure) ? this.auth.refresh() : of(true);
        return works$.pipe(switchMap((works) => (works ? throwError(() => failure) : NEVER)));
      }),
    );
  }
}
