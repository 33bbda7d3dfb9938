import type { AppointmentRequestDto } from '../../src/app/api/portal/appointment-request.ts';
import type { AppointmentRecord } from '../../src/app/api/portal/appointment.ts';
import { newAppointments } from './calendar.ts';

export const newSchedulerState = () => ({
  appointments: newAppointments(),
  /** What the scheduler cache still tells while it hasn't heard of the latest changes. */
  cachedAppointments: null as Record<string, AppointmentRecord[]> | null,
  /** The times that patients have asked for; nobody else gets them. */
  appointmentRequests: [] as AppointmentRequestDto[],
});
