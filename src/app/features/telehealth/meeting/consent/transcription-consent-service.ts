import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, Subject } from 'rxjs';
import { GuestSessionService } from '../../../../api/telehealth/guest-session-service';
import { PatientSessionService } from '../../../../api/telehealth/patient-session-service';
import type { LocalAttendee } from '../connection/room-connection-service';
import { ConsentLine } from './consent-line';

const notStarted = 'not-started';
/** Every other status means that the visit is being written down. */
const quietStatuses: readonly string[] = [notStarted, 'waiting-consent'];

/** Whether a visit may be written down: what the provider asks, and what the patient answers. */
@Injectable({ providedIn: 'root' })
export class TranscriptionConsentService {
  private readonly patientSessions = inject(PatientSessionService);
  private readonly guestSessions = inject(GuestSessionService);
  private readonly line = inject(ConsentLine);
  private readonly recording$ = new BehaviorSubject(false);
  private readonly popup$ = new Subject<boolean>();

  /** True asks for the question, false takes it back. */
  readonly showTranscriptionConsentPopup$ = this.popup$.asObservable();
  readonly recordingInprogress$ = this.recording$.asObservable();

  private transcriptionStatus = notStarted;
  private consentId = '';
  private me: LocalAttendee = { attendee: { attendeeId: '', name: null }, sessionId: '', appointmentUid: '' };
  // Who answers: one of them.
  private patientUid: string | null = null;
  private guestId: string | null = null;

  constructor() {
    this.line.localParticipantAdded$.subscribe((me) => {
      this.transcriptionStatus = notStarted;
      this.me = me;
    });
    this.line.statusChanged$.subscribe(({ status, consentId }) => {
      this.follow(status, consentId);
    });
    this.line.answerReceived$.subscribe(({ accepted, consentId }) => {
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

  /** What the local person has answered: the others hear it, the practice keeps it. A lost line would swallow it for both. */
  handleTranscriptionRequest(accepted: boolean): void {
    const { consentId, guestId, patientUid } = this;
    const { attendee, sessionId, appointmentUid = '' } = this.me;
    const answer = { accepted, appointmentUid };
    this.line.isOpen$.subscribe(() => {
      this.line.broadcast({ accepted, ...attendee, consentId });
      if (guestId)
        this.guestSessions
          .v1GuestGuestIdSessionsSessionIdTranscribeConfirmPost(sessionId, guestId, {
            ...answer,
            guestName: attendee.name ?? '',
          })
          .subscribe();
      if (patientUid)
        this.patientSessions
          .v1PatientsPatientUidSessionsSessionIdTranscribeConfirmPost(sessionId, patientUid, answer)
          .subscribe();
    });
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

  /** The patient is asked once, however the transcription goes on from there, until the provider withdraws it. */
  private follow(status: string, consentId: string): void {
    if (status === this.transcriptionStatus) return;
    if (this.transcriptionStatus === notStarted) this.showConsentAlert();
    if (status === notStarted) this.hideConsentAlert();
    this.consentId = consentId;
    this.transcriptionStatus = status;
    this.recording$.next(!quietStatuses.includes(status));
  }
}
