import type { DateValue } from '../../../base/helpers/date-helpers';

export interface SlotSearch {
  appointmentTypeId: number | string;
  providerUids: string[];
  facilityUids: string[];
  startDate: DateValue;
  endDate: DateValue;
}

/** The uids of providers or facilities, by `rid`: free times only name the `rid`. */
export type UidLookup = ReadonlyMap<number, string>;

export interface AppointmentSearchModel extends SlotSearch {
  facilityUidLookup: UidLookup;
  providerUidLookup: UidLookup;
}
