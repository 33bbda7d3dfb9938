import type { AppointmentRecord } from '../../../api/portal/appointment';
import { asUtc, readDate } from '../../../base/helpers/date-helpers';

/**
 * Identifies an appointment for good, whichever service sends it. Its `rid` can't: a check-in or a payment may change
 * it, and a series shares one. A canceled appointment gets another name, as its time may be booked again.
 */
export function appointmentName({ startUtc, providerUid, availability }: AppointmentRecord): string {
  return String([readDate(asUtc(startUtc)).getTime(), providerUid, availability === 'Free']);
}

/**
 * Finds an appointment in `all`. Of two with one name, as when a new series begins beside the old one, the `rid`
 * decides. One that a payment or a check-in has taken out of a series has the series' `rid` as `parentId`.
 */
export function findSame<T extends AppointmentRecord>(
  all: readonly T[],
  appointment: AppointmentRecord,
): T | undefined {
  const { rid, parentId } = appointment;
  const name = appointmentName(appointment);
  const named = all.filter((one) => appointmentName(one) === name);
  return (
    named.find((one) => one.rid === rid) ??
    named.find((one) => one.parentId === rid || one.rid === parentId) ??
    named[0]
  );
}
