import type { AppointmentRecord } from '../portal/appointment';

export interface PatientPortalAppointmentsDto {
  upcomingAppointments?: AppointmentRecord[];
  previousAppointments?: AppointmentRecord[];
}
