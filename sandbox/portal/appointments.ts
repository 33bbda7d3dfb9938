import type { AppointmentRequestDto } from '../../src/app/api/portal/appointment-request.ts';
import type {
  AppointmentDto,
  AppointmentRecord,
  CheckInResultDto,
  PatientResponsibilityDto,
} from '../../src/app/api/portal/appointment.ts';
import { appointmentsOf, freeSlots, isTaken } from '../scheduler/appointment-book.ts';
import { appointmentTypes, providers } from '../scheduler/calendar.ts';
import type { Routes } from '../service.ts';
import { copied, state } from '../state.ts';

/** Compares the start, too: the appointments of a series share their rid. */
export const findAppointment = (
  patientUid = '',
  rid: number,
  start: string | null,
  book = state.appointments,
): AppointmentRecord | undefined =>
  book[patientUid]?.find((appointment) => appointment.rid === rid && appointment.start === start);

/** A payment or a check-in gives an appointment of a series its own rid. */
export function takeOutOfSeries(appointment: AppointmentRecord): void {
  if (!appointment.recurrencePattern) return;
  const { rid: parentId, version = null } = appointment;
  Object.assign(appointment, { rid: Date.now(), parentId, parentVersion: version, recurrencePattern: null });
}

export const appointmentRoutes: Routes = {
  'GET /v1/patients/{patientUid}/appointments': ({ path, query }) => {
    const get = (key: string) => query.get(key) ?? '';
    const count = Number(get('NumberOfAppointments'));
    return [200, { items: appointmentsOf(path['patientUid'], get('StartDate'), get('EndDate'), count) }];
  },

  'GET /v1/patients/{patientUid}/appointments/patient-responsibility': ({ path, query, claims }) => {
    const [rid, start] = [Number(query.get('Rid')), query.get('Start')];
    const appointment = findAppointment(path['patientUid'], rid, start, copied().appointments);
    if (!appointment) return [404];
    const practice = state.practices[Number(claims['ClientCustomClaim'])];
    const answer: PatientResponsibilityDto = {
      patientResponsbility: practice?.requirePaymentForSelfCheckIn ? (appointment.copay ?? 0) : 0,
    };
    return [200, answer];
  },

  'PUT /v1/patients/{patientUid}/appointments/{appointmentRid}/check-in': ({ path, body }) => {
    const appointment = findAppointment(
      path['patientUid'],
      Number(path['appointmentRid']),
      (body as AppointmentDto).start,
    );
    if (!appointment || appointment.availability === 'Free') return [404];
    appointment.hasPatientCheckedIn = true;
    takeOutOfSeries(appointment);
    const answer: CheckInResultDto = { key: appointment.rid };
    return [200, answer];
  },

  'GET /v1/patients/{patientUid}/providers': () => [200, { items: providers }],
  'GET /v1/patients/{patientUid}/facilities': () => [200, providers.flatMap(({ facilities }) => facilities)],
  'GET /v1/patients/{patientUid}/appointment-types': () => [200, { items: appointmentTypes }],
  'GET /v1/patients/{patientUid}/assigned-providers': () => [200, { items: providers }],
  'GET /v1/patients/{patientUid}/provider-facilities': ({ query }) => {
    const asked = providers.filter(({ providerUid }) => query.getAll('providerUids').includes(providerUid));
    return [200, Object.fromEntries(asked.map(({ providerUid, facilities }) => [providerUid, facilities]))];
  },

  'GET /v1/patients/{patientUid}/available-slots': ({ query }) => [
    200,
    {
      items: freeSlots({
        providerUids: query.getAll('ProviderUids'),
        facilityUids: query.getAll('FacilityUids'),
        from: query.get('StartDate') ?? '',
        to: query.get('EndDate') ?? '',
        daysOfWeek: query.getAll('DaysOfWeek'),
        count: Number(query.get('MaxRows')),
      }),
    },
  ],

  'POST /v1/patients/{patientUid}/appointment-requests': ({ body }) => {
    const request = body as AppointmentRequestDto;
    if (isTaken(request.providerUid, request.start))
      return [400, { errorMessage: 'Somebody else has just taken this time. Please choose another one.' }];
    state.appointmentRequests.push(request);
    return [201, { rid: state.appointmentRequests.length }];
  },
};
