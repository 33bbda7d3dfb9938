/*
 * Carries out the steps of a visit for a patient with an account, mostly by handing them to
 * `PatientTelehealthSessionService`. A visit created on this phone already has a room:
 * `isExpected` then tells that nobody needs to be asked, and `joinSession` gives out that room
 * instead of requesting one. Once the patient is in, `reportStart` sends the meeting's ids, and a
 * failure there only reaches the event log. The patient's id is read from storage at each use,
 * while a copy taken at creation decides whether feedback may still be asked for.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, defer, map, type Observable, of, take } from 'rxjs';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { FeedbackAreaEnum, FeedbackTypeEnum } from '../../../feedback/feedback-constants';
import { FeedbackService } from '../../../feedback/feedback-service';
import { retryEvent } from '../../visits/lost-answers';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import type { TranscriptionConsentService } from '../consent/transcription-consent-service';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { Visitor, type VisitRecord } from './visitor';

@Injectable()
export class PatientVisitor extends Visitor {
  private readonly sessions = inject(PatientTelehealthSessionService);
  /**
   * Has to stay above `ownId`, whose initial value is read from this storage through `id`.
   */
  private readonly storage = inject(StorageHelper);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly feedback = inject(FeedbackService);

  readonly hasPreview = false;
  /** Whose visit this is. Somebody else may be signed in when it ends. */
  private readonly ownId = this.id;

  get id(): string {
    return this.storage.read(StorageHelper.patientUidKey) ?? '';
  }

  readSession(sessionId: string): Observable<VisitRecord> {
    return this.sessions.getSessionInfo(sessionId).pipe(
      map((session) => {
        // Without check-in info both times are undefined, and the visit is still read.
        const { startUtc, endUtc } = session.appointmentCheckInInfo ?? {};
        return { ...session, sessionStartTime: startUtc, sessionEndTime: endUtc };
      }),
    );
  }

  sendEvents(sessionId: string): void {
    this.eventLog.sendLogsPeriodically(sessionId);
  }

  prepareConsent(consent: TranscriptionConsentService): void {
    consent.initializeForPatient({ patientUid: this.id });
  }

  isProviderStarted(sessionId: string): Observable<boolean> {
    return this.sessions.isProviderStarted(sessionId);
  }

  isReady(): boolean {
    return true;
  }

  /** Whether the patient has created the visit on this phone, which also joins it. */
  isExpected(sessionId: string): boolean {
    return this.sessions.roomOf(sessionId) !== null;
  }

  sendRequestJoinSession(sessionId: string): Observable<unknown> {
    return this.sessions.sendRequestJoinSession(sessionId);
  }

  joinSession(sessionId: string): Observable<JoinSessionResponse> {
    return defer(() => {
      // Looked up on each subscription, so a later one finds a room that was created in the
      // meantime.
      const room = this.sessions.roomOf(sessionId);
      return room ? of(room) : this.sessions.joinSession(sessionId).pipe(take(1));
    });
  }

  /** Never fails: the patient is in the meeting already, and stays there. */
  reportStart({ sessionId, startTime, room: { meeting } }: JoinSessionResponse): Observable<unknown> {
    const start$ = this.sessions.meetingStartedEvent({
      sessionId,
      meetingId: meeting.meetingId,
      meetingExternalId: meeting.externalMeetingId,
      startDate: startTime,
      userAgent: navigator.userAgent,
    });
    // The retry has to come before the catch, which turns a failure into `null` and would leave
    // nothing to retry.
    return start$.pipe(
      retryEvent(),
      catchError(({ message }: Error) => {
        this.eventLog.record('PatientVisitor', 'reportStartFailed', message);
        return of(null);
      }),
    );
  }

  leaveSession(sessionId: string): Observable<unknown> {
    return this.sessions.leaveSessionNoError(sessionId);
  }

  goAway(hadTrouble: boolean): Promise<void> {
    // Turned round: after trouble the service gets `false`, as it always does for guests.
    return this.sessions.navigateAwayTelehealthInAppAndResetState(!hadTrouble);
  }

  /** Asks on the home page how the visit went. The visit's own page is gone by then. */
  getFeedback(sessionId: string): void {
    // `id` reads the storage now, `ownId` holds the value from the start. If they differ, the
    // person now signed in isn't asked about somebody else's visit.
    if (this.id !== this.ownId) return;
    const { Telehealth } = FeedbackTypeEnum;
    this.feedback.checkAndEmitFeedbackDisplay(Telehealth, FeedbackAreaEnum.None, sessionId).subscribe();
  }
}
