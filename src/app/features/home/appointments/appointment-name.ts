import type { AppointmentRecord } from '../../../api/portal/appointment';
import { asUtc, readDate } from '../../../base/helpers/date-helpers';

/**
 * The same for good, and for whichever service tells of the appointment. Its `rid` isn't: a check-in or a payment may change
 * it, and a series shares one. A canceled appointment has a name of its own, as its time may be booked again.
 */
export function appointmentName({ startUtc, providerUid, availability }: AppointmentRecord): string {
  return String([readDate(asUtc(startUtc)).getTime(), providerUid, availability === 'Free']);
}
