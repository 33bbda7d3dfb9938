/*
 * Holds two lists of appointments, either of which may be missing or null.
 */
import type { AppointmentRecord } from '../portal/appointment';

export interface PatientPortalAppointmentsDto {
  upcomingAppointments?: AppointmentRecord[] | null;
  previousAppointments?: AppointmentRecord[] | null;
}
