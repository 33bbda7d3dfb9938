import { randomUUID } from 'node:crypto';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { ParticipantSummary } from '../../src/app/api/telehealth/participant.ts';
import type { HubEvent } from '../../src/app/features/telehealth/realtime/hub-event.ts';
import type { TelehealthHubEvent } from '../../src/app/features/telehealth/visits/telehealth-hub-event.ts';
import { defaultRemotePreferences } from '../../src/app/features/telehealth/visits/telehealth-constants.ts';
import { endMeeting } from '../meeting/meeting.ts';
import { tell } from '../notifications/hub.ts';
import { state } from '../state.ts';
import { guestsOf } from './guest-links.ts';
import { namesOf } from './patient-names.ts';
import { enterMeeting, isProviderIn } from './provider.ts';
import type { Visit } from './telehealth-state.ts';

/** The visit of an appointment: the patient who joins opens it, or the provider who starts, and the other one finds it. */
export function openVisit(appointment: AppointmentRecord): Visit {
  const running = runningVisitOf(appointment);
  if (running) return running;
  const visit: Visit = {
    id: randomUUID(),
    patients: patientsOf(appointment),
    status: 'Created',
    participants: [participant(appointment.provider, { externalId: appointment.providerUid ?? '', isHost: true })],
    preferences: { ...defaultRemotePreferences },
    guests: [],
    inSpotlight: '',
    transcription: { status: 'not-started', consentId: '' },
    events: [],
    startTime: new Date().toISOString(),
  };
  state.visits.push(visit);
  return visit;
}

export const runningVisitOf = (appointment: AppointmentRecord) =>
  state.visits.find(
    ({ patients, status }) => status !== 'Ended' && patients.some((patient) => patient.appointment === appointment),
  );

/** The patients of a group have an appointment each, with the same number and time. */
export function patientsOf({ rid, start }: AppointmentRecord): Visit['patients'] {
  const [first, ...others] = Object.entries(state.appointments).flatMap(([patientUid, appointments]) => {
    const appointment = appointments.find((one) => one.rid === rid && one.start === start);
    return appointment ? [{ patientUid, appointment, isAsking: false }] : [];
  });
  if (!first) throw new Error('Nobody has this appointment.');
  return [first, ...others];
}

/** The provider starts this patient's next video visit, or another one of theirs, or comes back into it. */
export function startVisit(patientUid: string, appointment = nextVisitOf(patientUid)): Visit {
  if (!appointment) throw new Error(`${patientUid} has no video visit to come.`);
  const visit = openVisit(appointment);
  const [host] = visit.participants;
  visit.status = 'Started';
  host.startedTime = new Date().toISOString();
  if (!isProviderIn(visit)) enterMeeting(visit);
  const event = { providerName: appointment.provider ?? '' };
  tellEverybody(visit, 'TelehealthSessionStarted', event);
  tellEverybody(visit, 'ProviderStarted', event);
  return visit;
}

/** A canceled one is "Free". */
export function nextVisitOf(patientUid: string): AppointmentRecord | undefined {
  const now = new Date().toISOString();
  return state.appointments[patientUid]?.find(
    ({ isTelehealthService, availability, endUtc }) => isTelehealthService && availability !== 'Free' && endUtc > now,
  );
}

/** Ends what this patient has going on, but for the visit of one appointment. */
export function endVisits(patientUid: string, except?: AppointmentRecord): void {
  for (const visit of state.visits) {
    const own = visit.patients.find((patient) => patient.patientUid === patientUid);
    if (own && own.appointment !== except && visit.status !== 'Ended') endVisit(visit);
  }
}

export function endVisit(visit: Visit): void {
  visit.status = 'Ended';
  tellEverybody(visit, 'TelehealthSessionEnded');
  endMeeting(visit.id);
}

function tellEverybody(visit: Visit, target: TelehealthHubEvent, event?: HubEvent): void {
  const people = [
    ...visit.patients.map(({ patientUid }) => patientUid),
    ...guestsOf(visit).map(({ guestId }) => guestId),
  ];
  for (const person of people) tell(person, target, { id: visit.id, ...event });
}

/** What the record of a visit and the way into it both tell. */
export const aboutVisit = ({ patients, startTime }: Visit, { appointment } = patients[0]) => ({
  providerName: appointment.provider ?? '',
  appointmentUid: appointment.uid ?? '',
  startTime,
  telehealthPatients: patients.map(({ patientUid }) => namesOf(patientUid)),
});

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
