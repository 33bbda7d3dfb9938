import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import type { Mail } from '../portal/portal-state.ts';
import { state } from '../state.ts';
import { guestLinkOf, invitedVisits } from './invited-visits.ts';
import type { Guest, Visit } from './telehealth-state.ts';

const practiceRoute = 'harbor-lane';

/** The appointment that a guest's link leads to, unless the link is withdrawn. */
export function appointmentBehind(linkId: unknown): AppointmentRecord | undefined {
  const appointment = invitedVisits(state.appointments).find((one) => guestLinkOf(one) === linkId);
  return appointment && !state.withdrawnLinks.has(guestLinkOf(appointment)) ? appointment : undefined;
}

export function withdrawLink(appointment: AppointmentRecord): void {
  state.withdrawnLinks.add(guestLinkOf(appointment));
}

/** Everybody who has opened the link to this visit. */
export const guestsOf = ({ patients: [{ appointment }] }: Visit): Guest[] =>
  state.guests.filter(({ linkId }) => linkId === guestLinkOf(appointment));

/** The mails that guests got, with the app's own address in their links. */
export const invitations = (app: string): Mail[] =>
  invitedVisits(state.appointments).map((appointment) => invitationTo(appointment, app));

export function invitationTo(appointment: AppointmentRecord, app: string): Required<Mail> {
  const id = guestLinkOf(appointment);
  const time = new Date(appointment.startUtc).toLocaleString('en', { dateStyle: 'medium', timeStyle: 'short' });
  return {
    to: 'kim@example.com',
    subject: state.withdrawnLinks.has(id) ? 'A video visit (the link is withdrawn)' : 'A video visit',
    text: `${appointment.provider ?? ''} invites you as a guest, ${time}.`,
    links: {
      phone: `${app}/zuna/${practiceRoute}/lobby?id=${id}`,
      browser: `${app}/guest-access/lobby?practiceRoute=${practiceRoute}&id=${id}`,
    },
  };
}
