import { randomUUID } from 'node:crypto';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { ParticipantSummary } from '../../src/app/api/telehealth/participant.ts';
import type { SessionStatusEnum } from '../../src/app/api/telehealth/session.ts';
import { tell } from '../notifications/hub.ts';
import { state } from '../state.ts';

/** A video visit as the practice keeps it. */
export interface Visit {
  readonly id: string;
  readonly patientUid: string;
  readonly appointment: AppointmentRecord;
  status: SessionStatusEnum;
  /** The provider comes first. */
  readonly participants: [host: ParticipantSummary, ...others: ParticipantSummary[]];
  /** What the link in a guest's invitation ends with. */
  readonly guestLinkId: string;
  readonly startTime: string;
}

/** The visit of an appointment: the patient who joins opens it, or the provider who starts, and the other one finds it. */
export function openVisit(patientUid: string, appointment: AppointmentRecord): Visit {
  const running = state.visits.find((visit) => visit.appointment === appointment && visit.status !== 'Ended');
  if (running) return running;
  const visit: Visit = {
    id: randomUUID(),
    patientUid,
    appointment,
    status: 'Created',
    participants: [participant(appointment.provider, { isHost: true })],
    guestLinkId: randomUUID(),
    startTime: new Date().toISOString(),
  };
  state.visits.push(visit);
  return visit;
}

/** The provider starts the video visit that this patient has today. */
export function startVisit(patientUid: string): Visit | undefined {
  const now = new Date().toISOString();
  const appointment = state.appointments[patientUid]?.find(
    // The next one comes first; a canceled one is "Free".
    ({ isTelehealthService, availability, endUtc }) => isTelehealthService && availability !== 'Free' && endUtc > now,
  );
  if (!appointment) return undefined;
  const visit = openVisit(patientUid, appointment);
  visit.status = 'Started';
  visit.participants[0].startedTime = now;
  const event = { id: visit.id, providerName: appointment.provider ?? '' };
  tell(patientUid, 'TelehealthSessionStarted', event);
  tell(patientUid, 'ProviderStarted', event);
  return visit;
}

/** Ends what this patient has going on, but for the visit of one appointment. */
export function endVisits(patientUid: string, except?: AppointmentRecord): void {
  const running = state.visits.filter(
    (visit) => visit.patientUid === patientUid && visit.status !== 'Ended' && visit.appointment !== except,
  );
  for (const visit of running) {
    visit.status = 'Ended';
    tell(patientUid, 'TelehealthSessionEnded', { id: visit.id });
  }
}

export function participant(name: unknown, more: Partial<ParticipantSummary>): ParticipantSummary {
  return {
    attendeeId: randomUUID(),
    name: String(name),
    isHost: false,
    startedTime: '0001-01-01T00:00:00',
    enabledChat: false,
    ...more,
  };
}
