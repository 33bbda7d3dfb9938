import type { AvailableSlotDto } from '../../src/app/api/portal/appointment-request.ts';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import { copied, state } from '../state.ts';
import { providers } from './calendar.ts';

/** A patient's first `count` appointments that begin between two local times. */
export function appointmentsOf(
  patientUid = '',
  from: string,
  to: string,
  count: number,
  book = copied().appointments,
): AppointmentRecord[] {
  const all = book[patientUid] ?? [];
  return all
    .filter(({ start }) => start >= from && start < to)
    .sort((a, b) => a.startUtc.localeCompare(b.startUtc))
    .slice(0, count);
}

interface SlotWish {
  readonly providerUids: readonly string[];
  readonly facilityUids: readonly string[];
  /** Days, both included. */
  readonly from: string;
  readonly to: string;
  readonly daysOfWeek: readonly string[];
  readonly count: number;
}

/** Times from Monday to Friday that no patient has asked for yet. */
export function freeSlots({ providerUids, facilityUids, from, to, daysOfWeek, count }: SlotWish): AvailableSlotDto[] {
  const slots: AvailableSlotDto[] = [];
  for (const day = new Date(from); day <= new Date(to); day.setUTCDate(day.getUTCDate() + 1)) {
    const name = day.toLocaleDateString('en', { weekday: 'long', timeZone: 'UTC' });
    if (name.startsWith('S') || !daysOfWeek.includes(name)) continue;
    for (const [at, hour] of ['09', '11', '14', '16'].entries()) {
      for (const { providerUid, providerRid, providerDisplayName, facilities } of providers) {
        const facility = facilities[at % facilities.length];
        const startDateTime = `${day.toISOString().slice(0, 10)}T${hour}:00:00`;
        if (!facility || !providerUids.includes(providerUid) || !facilityUids.includes(facility.uid)) continue;
        if (isTaken(providerUid, startDateTime)) continue;
        slots.push({
          startDateTime,
          endDateTime: startDateTime.replace(':00:', ':50:'),
          providerRid,
          facilityRid: facility.rid,
          providerName: providerDisplayName,
          facilityName: facility.name,
        });
      }
    }
  }
  return slots.slice(0, count);
}

export function isTaken(providerUid: string | undefined, start: string): boolean {
  return state.appointmentRequests.some((request) => request.providerUid === providerUid && request.start === start);
}
