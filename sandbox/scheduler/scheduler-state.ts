import type { AppointmentRequestDto } from '../../src/app/api/portal/appointment-request.ts';
import { newAppointments } from './calendar.ts';

export const newSchedulerState = () => ({
  appointments: newAppointments(),
  /** The times that patients have asked for; nobody else gets them. */
  appointmentRequests: [] as AppointmentRequestDto[],
});
