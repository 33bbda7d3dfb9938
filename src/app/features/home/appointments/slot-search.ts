import type { DateValue } from '../../../base/helpers/date-helpers';

/** What the patient wants of a new appointment. */
export interface SlotSearch {
  appointmentTypeId: number | string;
  providerUids: string[];
  facilityUids: string[];
  startDate: DateValue;
  endDate: DateValue;
}

/** Finds a provider's or facility's uid by the `rid` of a free time. */
export type UidLookup = ReadonlyMap<number, string>;

export interface AppointmentSearchModel extends SlotSearch {
  facilityUidLookup: UidLookup;
  providerUidLookup: UidLookup;
}
