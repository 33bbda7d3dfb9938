import type { AppointmentRequestDto } from '../../src/app/api/portal/appointment-request.ts';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import { newAppointments } from './calendar.ts';

export const newSchedulerState = () => ({
  appointments: newAppointments(),
  /** What the scheduler cache answers while it is out of date; null when it isn't. */
  cachedAppointments: null as Record<string, AppointmentRecord[]> | null,
  /** The times that patients have asked for, which nobody else can get. */
  appointmentRequests: [] as AppointmentRequestDto[],
});
