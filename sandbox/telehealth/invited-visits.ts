import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';

/** The id in the link of a guest's invitation. The patients of a group share one. */
export const guestLinkOf = ({ uid, rid }: AppointmentRecord) => `guest-of-${uid ?? String(rid)}`;

/** The video visits to come, the next one first. A guest is invited to each. */
export function invitedVisits(appointments: Readonly<Record<string, AppointmentRecord[]>>): AppointmentRecord[] {
  const now = new Date().toISOString();
  const toCome = Object.values(appointments)
    .flat()
    .filter((one) => one.isTelehealthService && one.availability !== 'Free' && one.endUtc > now)
    .sort((a, b) => a.startUtc.localeCompare(b.startUtc));
  return [...new Map(toCome.map((appointment) => [guestLinkOf(appointment), appointment])).values()];
}
