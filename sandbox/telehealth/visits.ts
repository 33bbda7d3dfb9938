import { randomUUID } from 'node:crypto';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { ParticipantSummary } from '../../src/app/api/telehealth/participant.ts';
import type { HubEvent } from '../../src/app/features/telehealth/realtime/hub-event.ts';
import type { TelehealthHubEvent } from '../../src/app/features/telehealth/realtime/telehealth-hub-event.ts';
import { defaultRemotePreferences } from '../../src/app/features/telehealth/visits/telehealth-constants.ts';
import { endMeeting } from '../meeting/meeting.ts';
import { tell } from '../notifications/hub.ts';
import { state } from '../state.ts';
import { guestsOf } from './guest-links.ts';
import { namesOf } from './patient-names.ts';
import { enterMeeting, isProviderIn } from './provider.ts';
import type { Visit } from './telehealth-state.ts';

/** The running visit of an appointment, or a new one. */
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

/** All who have this appointment: in a group each has a record of it. */
export function patientsOf({ rid, start }: AppointmentRecord): Visit['patients'] {
  const [first, ...others] = Object.entries(state.appointments).flatMap(([patientUid, appointments]) => {
    const appointment = appointments.find((one) => one.rid === rid && one.start === start);
    return appointment ? [{ patientUid, appointment, isAsking: false }] : [];
  });
  if (!first) throw new Error('Nobody has this appointment.');
  return [first, ...others];
}

/** Starts a visit as the provider, by default the patient's next one, or brings the provider back into it. */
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

/** Canceled visits are "Free". */
export function nextVisitOf(patientUid: string): AppointmentRecord | undefined {
  const now = new Date().toISOString();
  return state.appointments[patientUid]?.find(
    ({ isTelehealthService, availability, endUtc }) => isTelehealthService && availability !== 'Free' && endUtc > now,
  );
}

/** Opens the chat for those in the waiting room. */
export function openChat(visit: Visit): void {
  visit.participants[0].enabledChat = true;
  tellEverybody(visit, 'ChatRoomEnabled');
}

export function endVisits(patientUid: string, except?: AppointmentRecord): void {
  for (const visit of state.visits) {
    const own = visit.patients.find((patient) => patient.patientUid === patientUid);
    if (own && own.appointment !== except && visit.status !== 'Ended') endVisit(visit);
  }
}

export function endVisit(visit: Visit): void {
  visit.status = 'Ended';
  for (const guest of guestsOf(visit)) guest.isAsking = false; // the next visit must be asked for again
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

/** The fields that a visit's record and the answer to joining it have in common. */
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
