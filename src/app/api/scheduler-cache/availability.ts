/*
 * Describes a search for free slots by type, provider, facility, dates and weekdays, and its
 * answer, whose list may be missing or null.
 */
import type { AvailableSlotDto, DayOfWeek } from '../portal/appointment-request';

export interface PatientAvailabilityRequest {
  appointmentTypeRid: number;
  providerUids: string[];
  facilityUids: string[];
  startDate: string;
  endDate: string;
  daysOfTheWeek: DayOfWeek[];
  maxResults: number;
  /** The zone's name, like "America/Los_Angeles". */
  localTimeZone: string;
}

export interface PatientAvailabilityDto {
  availableTimeBlocks?: AvailableSlotDto[] | null;
}
