import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { TelehealthEventRecord } from '../../src/app/api/telehealth/event-log.ts';
import type { ParticipantSummary } from '../../src/app/api/telehealth/participant.ts';
import type { SessionStatusEnum } from '../../src/app/api/telehealth/session.ts';
import type { RemotePreferences } from '../../src/app/features/telehealth/visits/telehealth-constants.ts';
import type { joinAsProvider } from '../meeting/meeting.ts';
import { guestLinkOf, invitedVisits } from './invited-visits.ts';

export interface Visit {
  readonly id: string;
  /** Several in a group, each with their own record of the appointment. */
  readonly patients: readonly [VisitPatient, ...VisitPatient[]];
  status: SessionStatusEnum;
  /** The provider comes first. */
  readonly participants: [host: ParticipantSummary, ...others: ParticipantSummary[]];
  /** The provider in the meeting, once the visit has started. */
  provider?: ReturnType<typeof joinAsProvider>;
  sharedScreen?: ReturnType<typeof joinAsProvider>;
  /** The guests that `bringGuests` has added. */
  guests: (ReturnType<typeof joinAsProvider> & { readonly name: string; readonly attendeeId: string })[];
  /** What the provider lets everybody do. */
  readonly preferences: RemotePreferences;
  /** The attendee id of the person whom all see large. */
  inSpotlight: string;
  /** `consentId` is a new one each time everybody is asked to agree. */
  transcription: { readonly status: string; readonly consentId: string };
  /** What the apps have uploaded of their event logs. */
  readonly events: TelehealthEventRecord[];
  readonly startTime: string;
}

export interface VisitPatient {
  readonly patientUid: string;
  readonly appointment: AppointmentRecord;
  /** Has asked to join; the provider hasn't answered yet. */
  isAsking: boolean;
  /** Whether the patient agrees to a transcription, once answered. */
  agrees?: boolean;
}

/** Somebody without an account who has opened a mailed link. */
export interface Guest {
  readonly guestId: string;
  readonly linkId: string;
  name: string;
  isAsking: boolean;
  /** Whether the guest agrees to a transcription, once answered. */
  agrees?: boolean;
}

export const newTelehealthState = (appointments: Readonly<Record<string, AppointmentRecord[]>>) => ({
  visits: [] as Visit[],
  guests: [] as Guest[],
  /** Links that no longer work: at first the last one. */
  withdrawnLinks: new Set(invitedVisits(appointments).slice(-1).map(guestLinkOf)),
});
