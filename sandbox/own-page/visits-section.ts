import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import { peopleIn } from '../meeting/meeting.ts';
import { state } from '../state.ts';
import { drawings } from '../telehealth/drawings.ts';
import { guestsOf, withdrawLink } from '../telehealth/guest-links.ts';
import { namesOf } from '../telehealth/patient-names.ts';
import {
  allow,
  answerRequest,
  askForConsent,
  bringGuests,
  isProviderIn,
  mute,
  putIntoSpotlight,
  remove,
  sendGuestHome,
  transcribe,
  write,
} from '../telehealth/provider.ts';
import { draw, shareScreen, shareWhiteboard, stopSharing, tellSize } from '../telehealth/sharing.ts';
import type { Guest, Visit, VisitPatient } from '../telehealth/telehealth-state.ts';
import { endVisit, nextVisitOf, patientsOf, runningVisitOf, startVisit } from '../telehealth/visits.ts';
import { button, escape } from './html.ts';

/** Each patient's next video visit, with what the provider can do in it. */
export function visitsSection(): string {
  const next = Object.keys(state.appointments).flatMap((patientUid) => nextVisitOf(patientUid) ?? []);
  // Lists a group's appointment only once.
  const appointments = new Map(next.map((appointment) => [appointment.uid, appointment]));
  const parts = [...appointments.values()].sort((a, b) => a.startUtc.localeCompare(b.startUtc)).map(visitPart);
  return parts.join('');
}

function visitPart(appointment: AppointmentRecord): string {
  const visit = runningVisitOf(appointment);
  const patients = patientsOf(appointment);
  const names = patients.map(({ patientUid }) => namesOf(patientUid).name.preferredName).join(' and ');
  const time = new Date(appointment.startUtc).toLocaleString('en', { dateStyle: 'medium', timeStyle: 'short' });
  const start = () => void startVisit(patients[0].patientUid, appointment);
  const withdraw = () => {
    withdrawLink(appointment);
  };
  return `<h3>${escape(names)} with ${escape(appointment.provider ?? '')}</h3><p>${time}
    ${visit ? [...visit.patients, ...guestsOf(visit)].map((person) => personPart(visit, person)).join('') : ''}
    <p>${visit?.provider ? providerButtons(visit) : button(`Start the visit of ${names}`, start, appointment.start)}
    ${button('Withdraw the guest’s link', withdraw, appointment.start)}`;
}

function describe(person: VisitPatient | Guest): readonly [who: string, externalId: string] {
  if ('guestId' in person) return [person.name || 'A guest', person.guestId];
  const { patientRid, name } = namesOf(person.patientUid);
  return [name.preferredName, String(patientRid)];
}

function personPart(visit: Visit, person: VisitPatient | Guest): string {
  const [who, externalId] = describe(person);
  if (person.isAsking) {
    const answer = (isAdmitted: boolean) => () => {
      answerRequest(visit, person, isAdmitted);
    };
    const buttons =
      button(`Let ${who} in`, answer(true), visit.id) + button(`Turn ${who} away`, answer(false), visit.id);
    return `<p>${escape(who)} asks to join. ${buttons}`;
  }
  const attendeeId = visit.participants.find((one) => one.externalId === externalId)?.attendeeId ?? '';
  const present = peopleIn(visit.id).find((one) => one.attendeeId === attendeeId);
  if (!present) return `<p>${escape(who)} isn’t in the meeting.`;
  const devices = `microphone ${present.muted ? 'off' : 'on'}, camera ${present.video ? 'on' : 'off'}`;
  const toggleSound = () => {
    mute(visit, attendeeId, !present.muted);
  };
  const takeOut = () => {
    remove(visit, attendeeId);
  };
  const writeToThem = () => {
    write(visit, `Only you can read this, ${who}.`, { attendeeId, name: who });
  };
  const buttons =
    button(`${present.muted ? 'Unmute' : 'Mute'} ${who}`, toggleSound, visit.id) +
    button(`Write to ${who}`, writeToThem, visit.id) +
    button(`Remove ${who}`, takeOut, visit.id) +
    spotlightButton(visit, who, attendeeId);
  const consent =
    person.agrees === undefined ? '' : `, ${person.agrees ? 'agrees' : 'doesn’t agree'} to a transcription`;
  return `<p>${escape(who)} is in the meeting: ${devices}${consent}. ${visit.provider ? buttons : ''}`;
}

function providerButtons(visit: Visit): string {
  const isThere = isProviderIn(visit);
  const [{ patientUid, appointment }] = visit.patients;
  const acts: Record<string, () => void> = {
    [isThere ? 'Drop the provider’s connection' : 'Bring the provider back']: () => {
      if (isThere) visit.provider?.drop();
      else startVisit(patientUid, appointment);
    },
    'Write to everybody': () => {
      write(visit, 'Breathe in for four, hold for four, out for six.');
    },
    'Ask everybody for a transcription': () => {
      askForConsent(visit);
    },
    'Start the transcription': () => {
      transcribe(visit, true);
    },
    'Stop the transcription': () => {
      transcribe(visit, false);
    },
    [visit.sharedScreen ? 'Stop sharing the screen' : 'Share the screen']: () => {
      if (visit.sharedScreen) stopSharing(visit);
      else shareScreen(visit);
    },
    'Share a white board': () => {
      shareWhiteboard(visit);
    },
    'Draw on what is shared': () => {
      tellSize(visit);
      draw(visit, drawings);
    },
    'Stop sharing the white board': () => {
      stopSharing(visit);
    },
    'End the visit': () => {
      endVisit(visit);
    },
  };
  const buttons = Object.entries(acts).map(([name, act]) => button(name, act, visit.id));
  const spotlight = spotlightButton(visit, 'the provider', visit.participants[0].attendeeId);
  return [...buttons, spotlight, permissionButtons(visit), guestButtons(visit)].join('');
}

function spotlightButton(visit: Visit, who: string, attendeeId: string): string {
  const isThere = visit.inSpotlight === attendeeId;
  const toggle = () => {
    putIntoSpotlight(visit, isThere ? undefined : attendeeId);
  };
  return button(isThere ? `Take ${who} out of the spotlight` : `Put ${who} into the spotlight`, toggle, visit.id);
}

function permissionButtons(visit: Visit): string {
  const rights = Object.entries(visit.preferences).map(([right, isGranted]) => {
    const toggle = () => {
      allow(visit, { [right]: !isGranted });
    };
    return button(`${isGranted ? 'Withdraw' : 'Grant'} “${right}”`, toggle, visit.id);
  });
  return `<p>What everybody may do: ${rights.join('')}`;
}

function guestButtons(visit: Visit): string {
  const bring = () => {
    bringGuests(visit);
  };
  const leave = visit.guests.map(({ name }) => {
    const goHome = () => {
      sendGuestHome(visit, name);
    };
    return button(`${name} leaves`, goHome, visit.id);
  });
  return `<p>${leave.join('') || button('Bring six more people', bring, visit.id)}`;
}
