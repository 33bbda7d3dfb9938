import type { TelehealthEventRecord } from '../../src/app/api/telehealth/event-log.ts';
import type { JoinSessionResponse, SessionEventRequest } from '../../src/app/api/telehealth/join.ts';
import type {
  CreateTelehealthSessionBody,
  PatientSessionInfo,
  SessionListPage,
  SessionSummary,
} from '../../src/app/api/telehealth/session.ts';
import type { TranscribeConfirmBody } from '../../src/app/api/telehealth/transcription.ts';
import { wayIntoMeeting } from '../meeting/meeting.ts';
import type { Answer, Call, Handler, Service } from '../service.ts';
import { state } from '../state.ts';
import { guestRoutes } from './guests.ts';
import type { Visit, VisitPatient } from './telehealth-state.ts';
import { aboutVisit, endVisits, openVisit, participant } from './visits.ts';

interface OwnVisit {
  readonly visit: Visit;
  /** The caller. */
  readonly patient: VisitPatient;
}

const ownVisits = (patientUid: unknown): OwnVisit[] =>
  state.visits.flatMap((visit) => {
    const patient = visit.patients.find((one) => one.patientUid === patientUid);
    return patient ? [{ visit, patient }] : [];
  });

/** Lets patients reach only their own visits. */
const forVisit =
  (answer: (own: OwnVisit, call: Call) => Answer): Handler =>
  (call) => {
    const own = ownVisits(call.claims['sub']).find(({ visit }) => visit.id === call.path['sessionId']);
    return own ? answer(own, call) : [404];
  };

export const telehealth: Service = {
  forGuests: guestRoutes,
  routes: {
    'GET /v1/patients/{patientUid}/sessions': ({ path, query }) => {
      const size = Number(query.get('PageSize') ?? 10);
      const first = (Number(query.get('PageNumber') ?? 1) - 1) * size;
      const items = ownVisits(path['patientUid'])
        .filter(({ visit }) => query.get('Active') !== 'true' || visit.status !== 'Ended')
        .slice(first, first + size)
        .map(summaryOf);
      return [200, { items } satisfies SessionListPage];
    },

    'POST /v1/patients/{patientUid}/sessions': ({ path: { patientUid = '' }, body }) => {
      const { createSessionRequest, appointmentIdentifier } = body as CreateTelehealthSessionBody;
      const appointment = state.appointments[patientUid]?.find(
        ({ rid, exceptionDate }) =>
          rid === appointmentIdentifier.rid && (exceptionDate ?? undefined) === appointmentIdentifier.exceptionDate,
      );
      if (!appointment) return [404];
      if (createSessionRequest.closeOpenSessions) endVisits(patientUid, appointment);
      return [200, openVisit(appointment).id];
    },

    'GET /v1/patients/{patientUid}/sessions/{sessionId}': forVisit((own) => [200, recordOf(own)]),

    'PUT /v1/patients/{patientUid}/sessions/{sessionId}': forVisit((own, { body, claims, headers }) => {
      const { visit } = own;
      const { sessionEvent } = body as SessionEventRequest;
      const externalId = String(claims['ptnrid']);
      const known = visit.participants.find((one) => one.externalId === externalId);
      if (sessionEvent === 'Leave') {
        if (known) visit.participants.splice(visit.participants.indexOf(known), 1);
        return [200];
      }
      if (visit.status === 'Ended') return [400, { errorMessage: 'This visit has ended.' }];
      // A meeting knows a patient who comes back.
      const me = known ?? participant(claims['name'], { externalId, attendeeId: `${visit.id}-${externalId}` });
      if (!known) visit.participants.push(me);
      if (visit.status === 'Created') visit.status = 'Connected';
      if (sessionEvent === 'Start') me.startedTime = new Date().toISOString();
      const room = wayIntoMeeting(`ws://${String(headers.host)}`, {
        meetingId: visit.id,
        attendeeId: me.attendeeId,
        externalUserId: `Patient|${externalId}|`,
      });
      const answer: JoinSessionResponse = { ...aboutVisit(visit, own.patient), sessionId: visit.id, room };
      return [200, answer];
    }),

    'POST /v1/patients/{patientUid}/sessions/{sessionId}/requests': forVisit(({ patient }) => {
      patient.isAsking = true;
      return [200];
    }),

    'POST /v1/patients/{patientUid}/sessions/{sessionId}/transcribe/confirm': forVisit(({ patient }, { body }) => {
      patient.agrees = (body as TranscribeConfirmBody).accepted;
      return [200];
    }),
    'GET /v1/sessions/{sessionId}/events/all': forVisit(({ visit: { participants } }) => [200, { participants }]),
    'GET /v1/sessions/{sessionId}/events': forVisit(() => [200, { items: [] }]),
    'POST /v1/sessions/{sessionId}/logs': forVisit(({ visit }, { body }) => {
      visit.events.push(...(body as { logs: TelehealthEventRecord[] }).logs);
      return [204];
    }),

    'GET /v1/telehealth/providers/ids': () => {
      const visits = Object.values(state.appointments)
        .flat()
        .filter(({ isTelehealthService }) => isTelehealthService);
      return [200, { items: [...new Set(visits.map(({ providerUid }) => providerUid))] }];
    },
  },
};

const summaryOf = ({ visit, patient: { appointment } }: OwnVisit): SessionSummary => ({
  id: visit.id,
  appointmentRid: appointment.rid,
  providerName: appointment.provider ?? '',
});

const recordOf = (own: OwnVisit): PatientSessionInfo => ({
  ...aboutVisit(own.visit, own.patient),
  id: own.visit.id,
  status: own.visit.status,
  roomName: `Room ${own.visit.id.slice(0, 4)}`,
  appointmentCheckInInfo: own.patient.appointment,
});
