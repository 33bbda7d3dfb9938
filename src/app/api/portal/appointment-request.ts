export interface AppointmentTypeDto {
  rid: number;
  name: string;
  inactive?: boolean;
}

export interface AssignedProviderDto {
  providerUid: string;
  providerRid: number;
  providerDisplayName: string;
}

export interface ProviderFacilityDto {
  rid: number;
  uid: string;
  name: string;
}

export const DayOfWeek = {
  Sunday: 'Sunday',
  Monday: 'Monday',
  Tuesday: 'Tuesday',
  Wednesday: 'Wednesday',
  Thursday: 'Thursday',
  Friday: 'Friday',
  Saturday: 'Saturday',
} as const;
export type DayOfWeek = (typeof DayOfWeek)[keyof typeof DayOfWeek];

/** A time that a provider has free. */
export interface AvailableSlotDto {
  startDateTime: string;
  endDateTime: string;
  providerRid: number;
  facilityRid: number;
  providerName: string;
  facilityName: string;

  // Added by the app:
  providerUid?: string | undefined;
  facilityUid?: string | undefined;
}

export interface AppointmentRequestDto {
  providerUid?: string | undefined;
  facilityUid?: string | undefined;
  appointmentTypeRid: number;
  start: string;
}
