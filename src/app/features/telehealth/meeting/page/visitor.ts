import type { Observable } from 'rxjs';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import type { PatientSessionInfo } from '../../../../api/telehealth/session';
import type { TelehealthActiveSession } from '../../visits/telehealth-state';
import type { TranscriptionConsentService } from '../consent/transcription-consent-service';

/** What the practice tells of a visit, and what the app adds to it for the time of the visit. */
export type VisitRecord = Pick<PatientSessionInfo, 'id' | 'status'> & Omit<Partial<TelehealthActiveSession>, 'status'>;

/** Whoever holds this phone in a visit. Patients and guests differ in this, and in nothing else. */
export abstract class Visitor {
  /** Tells one person from the next one on the same phone. */
  abstract readonly id$: Observable<string>;
  /** Sees the preview before asking to be let in. */
  abstract readonly hasPreview: boolean;

  /** Fails when there is no such visit for this person. */
  abstract readSession(sessionId: string): Observable<VisitRecord>;
  abstract sendEvents(sessionId: string): void;
  abstract prepareConsent(consent: TranscriptionConsentService): void;

  // The way in

  /** Whoever comes before the provider has started waits in the waiting room. */
  abstract isProviderStarted(sessionId: string): Observable<boolean>;
  /** False while something is missing that the provider wants to know first. */
  abstract isReady(): boolean;
  /** True for who needn't ask the provider. */
  abstract isExpected(sessionId: string): boolean;
  abstract sendRequestJoinSession(sessionId: string): Observable<unknown>;
  abstract joinSession(sessionId: string): Observable<JoinSessionResponse>;
  abstract reportStart(answer: JoinSessionResponse): Observable<unknown>;

  // The way out

  /** Never fails. */
  abstract leaveSession(sessionId: string): Observable<unknown>;
  /** After a trouble at the end everybody is signed out. */
  abstract goAway(hadTrouble: boolean): Promise<void>;
  abstract getFeedback(sessionId: string): void;
}
