import type { PatientPortalAppointmentsDto } from '../../src/app/api/scheduler-cache/appointment.ts';
import type {
  PatientAvailabilityDto,
  PatientAvailabilityRequest,
} from '../../src/app/api/scheduler-cache/availability.ts';
import type { Service } from '../service.ts';
import { copied, state } from '../state.ts';
import { appointmentsOf, freeSlots } from './appointment-book.ts';

/** The scheduler cache: the portal's appointments and free times in records of its own. It asks for no token. */
export const scheduler: Service = {
  open: {
    'GET /v1/scheduler-cache/appointments/patient-portal/{patientUid}': ({ path, query }) => {
      const get = (key: string) => query.get(key) ?? '';
      const appointments = appointmentsOf(
        path['patientUid'],
        get('startDate'),
        get('endDate'),
        Number(get('maxAppointments')),
        state.cachedAppointments ?? copied().appointments,
      );
      const now = new Date().toISOString(); // an appointment counts as previous from its start on
      const answer: PatientPortalAppointmentsDto = {
        upcomingAppointments: appointments.filter(({ startUtc }) => startUtc > now),
        previousAppointments: appointments.filter(({ startUtc }) => startUtc <= now),
      };
      return [200, answer];
    },

    'POST /v1/scheduler-cache/availability/patient-portal/{patientUid}': ({ body }) => {
      const search = body as PatientAvailabilityRequest;
      const answer: PatientAvailabilityDto = {
        availableTimeBlocks: freeSlots({
          ...search,
          from: search.startDate,
          to: search.endDate,
          daysOfWeek: search.daysOfTheWeek,
          count: search.maxResults,
        }),
      };
      return [200, answer];
    },
  },
};
