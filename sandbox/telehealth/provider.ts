// What the provider can do in a running visit.
import { randomUUID } from 'node:crypto';
import { emptyGuid } from '../../src/app/base/helpers/guid.ts';
import type { RemotePreferences } from '../../src/app/features/telehealth/visits/telehealth-constants.ts';
import type { TelehealthChatMessage } from '../../src/app/features/telehealth/visits/telehealth-state.ts';
import { joinAsProvider, peopleIn } from '../meeting/meeting.ts';
import { tell } from '../notifications/hub.ts';
import { guestsOf } from './guest-links.ts';
import type { Guest, Visit, VisitPatient } from './telehealth-state.ts';

export function enterMeeting(visit: Visit): void {
  const { providerUid } = visit.patients[0].appointment;
  visit.provider = joinAsProvider(visit.id, visit.participants[0].attendeeId, `Provider|${providerUid ?? ''}|`);
}

export const isProviderIn = ({ id, participants: [host] }: Visit) =>
  peopleIn(id).some(({ attendeeId }) => attendeeId === host.attendeeId);

/** Lets somebody in who has asked to join, or turns them away. */
export function answerRequest(visit: Visit, person: VisitPatient | Guest, admittedRequestJoin: boolean): void {
  person.isAsking = false;
  tell('guestId' in person ? person.guestId : person.patientUid, 'AdmitOrDenyRequestJoinSession', {
    id: visit.id,
    admittedRequestJoin,
  });
}

export function mute(visit: Visit, attendeeId: string, isMuted: boolean): void {
  visit.provider?.say('audioParticipantTopic', { attendeeId, isMuted });
}

export function remove(visit: Visit, attendeeId: string): void {
  visit.provider?.say('removeAttendeeTopic', { attendeeId });
}

/** Writes in the chat, to one person or to everybody. `content` is HTML. */
export function write(
  visit: Visit,
  content: string,
  receiver: TelehealthChatMessage['receiver'] = { attendeeId: emptyGuid, name: 'Everyone' },
): void {
  const [{ attendeeId, name, externalId = null }] = visit.participants;
  const sender = { attendeeId, name, externalId, type: 'Provider', isConnected: true, isLocal: true, isMuted: false };
  visit.provider?.say('chatDataTopic', { id: randomUUID(), content, sender, receiver } satisfies TelehealthChatMessage);
}

export function allow(visit: Visit, preferences: Partial<RemotePreferences>): void {
  Object.assign(visit.preferences, preferences);
  visit.provider?.say('preferencesChanged', visit.preferences);
}

/** Asks everybody to agree to a transcription. */
export function askForConsent(visit: Visit): void {
  for (const person of [...visit.patients, ...guestsOf(visit)]) delete person.agrees;
  tellTranscription(visit, 'waiting-consent', randomUUID());
}

export function transcribe(visit: Visit, isRunning: boolean): void {
  tellTranscription(visit, isRunning ? 'in-progress' : 'not-started');
}

function tellTranscription(visit: Visit, status: string, consentId = visit.transcription.consentId): void {
  visit.transcription = { status, consentId };
  visit.provider?.say('transcriptionStatusChanged', visit.transcription);
}

/** Shows one person large to everybody. Without an `attendeeId`, ends that. */
export function putIntoSpotlight(visit: Visit, attendeeId = ''): void {
  visit.inSpotlight = attendeeId;
  visit.provider?.say('spotlight', { attendeeId, isSpotlight: attendeeId !== '' });
}

/** Adds six guests without a browser, with drawn videos. */
export function bringGuests(visit: Visit): void {
  visit.guests = ['Amira', 'Jo', 'Lee', 'Peter', 'Noor', 'Ines'].map((name) => {
    const attendeeId = `guest-${name}`;
    return { name, attendeeId, ...joinAsProvider(visit.id, attendeeId, `Guest|${name}|${name}`) };
  });
}

export function sendGuestHome(visit: Visit, name: string): void {
  visit.guests.find((guest) => guest.name === name)?.leave();
  visit.guests = visit.guests.filter((guest) => guest.name !== name);
}
