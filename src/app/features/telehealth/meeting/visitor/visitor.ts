import type { Observable } from 'rxjs';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import type { PatientSessionInfo } from '../../../../api/telehealth/session';
import type { TelehealthActiveSession } from '../../visits/telehealth-state';
import type { TranscriptionConsentService } from '../consent/transcription-consent-service';

/** What the practice tells of a visit, and what the app adds while the visit lasts. */
export type VisitRecord = Pick<PatientSessionInfo, 'id' | 'status'> & Omit<Partial<TelehealthActiveSession>, 'status'>;

/** The person in the visit, with all that differs between patients and guests. */
export abstract class Visitor {
  /** Differs for each person who uses this phone. */
  abstract readonly id: string;
  /** Whether there is a preview before the request to join. */
  abstract readonly hasPreview: boolean;

  /** Fails if this person has no such visit. */
  abstract readSession(sessionId: string): Observable<VisitRecord>;
  abstract sendEvents(sessionId: string): void;
  abstract prepareConsent(consent: TranscriptionConsentService): void;

  // ---------- joining ----------

  /** While false, this person waits in the waiting room. */
  abstract isProviderStarted(sessionId: string): Observable<boolean>;
  /** False while the provider has to know something first: a guest's name. */
  abstract isReady(): boolean;
  /** Whether this person may join without asking the provider. */
  abstract isExpected(sessionId: string): boolean;
  abstract sendRequestJoinSession(sessionId: string): Observable<unknown>;
  abstract joinSession(sessionId: string): Observable<JoinSessionResponse>;
  abstract reportStart(answer: JoinSessionResponse): Observable<unknown>;

  // ---------- leaving ----------

  /** Never fails. */
  abstract leaveSession(sessionId: string): Observable<unknown>;
  /** Leads home, or signs out: guests always, patients after a failure. */
  abstract goAway(hadTrouble: boolean): Promise<void>;
  abstract getFeedback(sessionId: string): void;
}
