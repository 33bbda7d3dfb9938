import type {
  AppointmentTypeDto,
  AssignedProviderDto,
  ProviderFacilityDto,
} from '../../src/app/api/portal/appointment-request.ts';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';

interface Provider extends AssignedProviderDto {
  readonly facilities: readonly ProviderFacilityDto[];
}

const harborLane: ProviderFacilityDto = { rid: 201, uid: 'facility-201', name: 'Harbor Lane' };
const hillStreet: ProviderFacilityDto = { rid: 202, uid: 'facility-202', name: 'Hill Street' };

const provider = (
  providerRid: number,
  providerDisplayName: string,
  ...facilities: ProviderFacilityDto[]
): Provider => ({
  providerUid: `provider-${String(providerRid)}`,
  providerRid,
  providerDisplayName,
  facilities,
});
const elena = provider(101, 'Dr. Elena Ruiz', harborLane, hillStreet);
const anh = provider(102, 'Anh Pham, LCSW', hillStreet);

/** The last one works at no facility now, so patients can't ask for a time. */
export const providers: readonly Provider[] = [elena, anh, provider(103, 'Dr. Omar Haddad')];

export const appointmentTypes: readonly AppointmentTypeDto[] = [
  { rid: 301, name: 'Therapy, 50 minutes' },
  { rid: 302, name: 'Medication check' },
  { rid: 303, name: 'First visit (old)', inactive: true },
];

const minute = 60_000;

/** The local time, without a time zone. */
const wallClock = (date: Date) => date.toLocaleString('sv').replace(' ', 'T');

/** By patient uid. */
export function newAppointments(): Record<string, AppointmentRecord[]> {
  let lastRid = 5000;
  const appointment = (start: Date, by: Provider, more: Partial<AppointmentRecord> = {}): AppointmentRecord => {
    const end = new Date(start.getTime() + 50 * minute);
    const rid = more.rid ?? ++lastRid;
    return {
      rid,
      uid: `appointment-${String(rid)}`,
      start: wallClock(start),
      end: wallClock(end),
      startUtc: start.toISOString(),
      endUtc: end.toISOString(),
      availability: 'Busy',
      provider: by.providerDisplayName,
      providerUid: by.providerUid,
      facilityUid: by.facilities[0]?.uid ?? null,
      facilityName: by.facilities[0]?.name ?? null,
      isTelehealthService: false,
      hasPatientCheckedIn: false,
      version: 1,
      copay: 25,
      ...more,
    };
  };
  const video = { isTelehealthService: true };

  const now = new Date();
  const on = (days: number, hours: number, minutes = 0) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, hours, minutes);
  const soon = new Date(Math.floor(now.getTime() / minute + 10) * minute);
  /** Halfway between now and midnight, so that it is still to come today. */
  const later = (days = 0) => on(days, 12 + Math.floor(now.getHours() / 2), 30);

  /** The appointments of a series share one rid and differ in their day. Their UTC times end without "Z". */
  const series = [0, 7, 14, 21].map((days) => {
    const exceptionDate = wallClock(on(days, 0));
    const one = appointment(later(days), anh, { rid: 5000, groupId: 1, recurrencePattern: 'Weekly', exceptionDate });
    return { ...one, startUtc: one.startUtc.slice(0, -1), endUtc: one.endUtc.slice(0, -1) };
  });

  const inAnHour = new Date(soon.getTime() + 50 * minute);
  /** A group appointment of Maya and Sam. */
  const group = () => appointment(inAnHour, anh, { ...video, rid: 4000, groupId: 2 });

  return {
    'patient-1001': [
      appointment(soon, elena, video),
      group(),
      ...series,
      appointment(on(3, 9), elena, { ...video, availability: 'Free' }),
      appointment(on(7, 14, 30), elena, video),
      appointment(on(21, 14, 30), elena, video),
      ...Array.from({ length: 40 }, (_, at) =>
        appointment(on(-7 * (at + 1), 14, 30), elena, { ...video, hasPatientCheckedIn: true }),
      ),
    ],
    'patient-1002': [group(), appointment(on(1, 10), elena), appointment(on(15, 10), elena, video)],
    'patient-1003': [appointment(on(5, 16), anh, video)],
    'patient-1004': [appointment(later(), elena), appointment(on(14, 15), elena), appointment(on(-14, 15), elena)],
    'patient-1005': [appointment(on(2, 11), anh)],
    'patient-1007': [appointment(on(6, 9), elena)],
  };
}
