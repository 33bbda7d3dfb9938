import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, EMPTY, type Observable, Subject, Subscription, switchMap } from 'rxjs';
import { GuestSessionService } from '../../../../api/telehealth/guest-session-service';
import { PatientSessionService } from '../../../../api/telehealth/patient-session-service';
import { retryEvent } from '../../visits/lost-answers';
import type { LocalAttendee } from '../connection/room-connection-service';
import { ConsentChannel } from './consent-channel';

const notStarted = 'not-started';
/** In every other status the visit is being transcribed. */
const quietStatuses: readonly string[] = [notStarted, 'waiting-consent'];

/** Follows whether the provider wants to transcribe the visit, and passes on the patient's answer. */
@Injectable({ providedIn: 'root' })
export class TranscriptionConsentService {
  private readonly patientSessions = inject(PatientSessionService);
  private readonly guestSessions = inject(GuestSessionService);
  private readonly channel = inject(ConsentChannel);
  private readonly recording$ = new BehaviorSubject(false);
  private readonly popup$ = new Subject<boolean>();

  /** True opens the question, false closes it. */
  readonly showTranscriptionConsentPopup$ = this.popup$.asObservable();
  readonly recordingInprogress$ = this.recording$.asObservable();

  private transcriptionStatus = notStarted;
  private consentId = '';
  private me: LocalAttendee = { attendee: { attendeeId: '', name: null }, sessionId: '', appointmentUid: '' };
  // A patient has a `patientUid`, a guest a `guestId`; the other one is null.
  private patientUid: string | null = null;
  private guestId: string | null = null;
  private telling = Subscription.EMPTY;

  constructor() {
    this.channel.localParticipantAdded$.subscribe((me) => {
      this.transcriptionStatus = notStarted;
      this.me = me;
    });
    this.channel.statusChanged$.subscribe(({ status, consentId }) => {
      this.follow(status, consentId);
    });
    this.channel.answerReceived$.subscribe(({ accepted, consentId }) => {
      if (!accepted && consentId === this.consentId) this.hideConsentAlert();
    });
  }

  initializeForPatient({ patientUid }: { patientUid: string | null }): void {
    this.patientUid = patientUid;
    this.guestId = null;
    this.resetStatus();
  }

  initializeForGuest(guestId: string): void {
    this.guestId = guestId;
    this.patientUid = null;
    this.resetStatus();
  }

  /** Sends the patient's answer to the others and to the practice, once there is a connection. */
  handleTranscriptionRequest(accepted: boolean): void {
    const { consentId, me } = this;
    this.telling.unsubscribe(); // stops sending an older answer
    this.telling = this.channel.isOpen$
      .pipe(
        switchMap(() => {
          this.channel.broadcast({ accepted, ...me.attendee, consentId });
          return this.tellPractice(accepted).pipe(retryEvent());
        }),
      )
      .subscribe();
  }

  private tellPractice(accepted: boolean): Observable<unknown> {
    const { guestId, patientUid } = this;
    const { attendee, sessionId, appointmentUid = '' } = this.me;
    const answer = { accepted, appointmentUid };
    if (guestId)
      return this.guestSessions.v1GuestGuestIdSessionsSessionIdTranscribeConfirmPost(sessionId, guestId, {
        ...answer,
        guestName: attendee.name ?? '',
      });
    return patientUid
      ? this.patientSessions.v1PatientsPatientUidSessionsSessionIdTranscribeConfirmPost(sessionId, patientUid, answer)
      : EMPTY;
  }

  showConsentAlert(): void {
    this.popup$.next(true);
  }

  hideConsentAlert(): void {
    this.popup$.next(false);
  }

  resetStatus(): void {
    this.transcriptionStatus = notStarted;
    this.recording$.next(false);
  }

  /** Asks the patient once, at the first status after "not-started". Back at "not-started" the question closes. */
  private follow(status: string, consentId: string): void {
    if (status === this.transcriptionStatus) return;
    if (this.transcriptionStatus === notStarted) this.showConsentAlert();
    if (status === notStarted) this.hideConsentAlert();
    this.consentId = consentId;
    this.transcriptionStatus = status;
    this.recording$.next(!quietStatuses.includes(status));
  }
}
