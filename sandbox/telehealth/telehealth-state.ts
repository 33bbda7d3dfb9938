import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { TelehealthEventRecord } from '../../src/app/api/telehealth/event-log.ts';
import type { ParticipantSummary } from '../../src/app/api/telehealth/participant.ts';
import type { SessionStatusEnum } from '../../src/app/api/telehealth/session.ts';
import type { RemotePreferences } from '../../src/app/features/telehealth/visits/telehealth-constants.ts';
import type { joinAsProvider } from '../meeting/meeting.ts';
import { guestLinkOf, invitedVisits } from './invited-visits.ts';

/** A video visit as the practice keeps it. */
export interface Visit {
  readonly id: string;
  /** Each with their own record of the appointment; a group has several. */
  readonly patients: readonly [VisitPatient, ...VisitPatient[]];
  status: SessionStatusEnum;
  /** The provider comes first. */
  readonly participants: [host: ParticipantSummary, ...others: ParticipantSummary[]];
  /** The provider in the meeting, from the start of the visit on. */
  provider?: ReturnType<typeof joinAsProvider>;
  /** The provider's screen, while it is shared. */
  sharedScreen?: ReturnType<typeof joinAsProvider>;
  /** People in the meeting without a browser. */
  guests: (ReturnType<typeof joinAsProvider> & { readonly name: string; readonly attendeeId: string })[];
  /** What the provider lets everybody do. */
  readonly preferences: RemotePreferences;
  /** Whom everybody sees, by the attendee id. */
  inSpotlight: string;
  /** The visit is written down only when everybody agrees; each time they are asked has an id. */
  transcription: { readonly status: string; readonly consentId: string };
  /** What the patients' apps have uploaded of their event logs. */
  readonly events: TelehealthEventRecord[];
  readonly startTime: string;
}

export interface VisitPatient {
  readonly patientUid: string;
  readonly appointment: AppointmentRecord;
  /** Has asked to join; the provider hasn't answered yet. */
  isAsking: boolean;
  /** Whether the visit may be written down, once they have answered. */
  agrees?: boolean;
}

/** Somebody without an account who has opened a mailed link. */
export interface Guest {
  readonly guestId: string;
  readonly linkId: string;
  name: string;
  isAsking: boolean;
  /** To a transcription; nothing while there is no answer. */
  agrees?: boolean;
}

export const newTelehealthState = (appointments: Readonly<Record<string, AppointmentRecord[]>>) => ({
  visits: [] as Visit[],
  guests: [] as Guest[],
  /** The last invitation has been taken back. */
  withdrawnLinks: new Set(invitedVisits(appointments).slice(-1).map(guestLinkOf)),
});
