import type { AppointmentRecord } from '../../../api/portal/appointment';
import { asUtc, readDate } from '../../../base/helpers/date-helpers';

/**
 * The same for good, and for whichever service tells of the appointment. Its `rid` isn't: a check-in or a payment may change
 * it, and a series shares one. A canceled appointment has a name of its own, as its time may be booked again.
 */
export function appointmentName({ startUtc, providerUid, availability }: AppointmentRecord): string {
  return String([readDate(asUtc(startUtc)).getTime(), providerUid, availability === 'Free']);
}

/**
 * The appointment as `all` has it. Two may have one name, as when a new series begins beside the old one. The `rid` tells them
 * apart; one that a payment or a check-in has taken out of its series has that series' `rid` as its `parentId`.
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
