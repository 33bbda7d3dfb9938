import { randomUUID } from 'node:crypto';
import type { JoinSessionResponse, SessionEventRequest } from '../../src/app/api/telehealth/join.ts';
import type {
  CreateTelehealthSessionBody,
  PatientSessionInfo,
  SessionSummary,
} from '../../src/app/api/telehealth/session.ts';
import type { Answer, Call, Handler, Service } from '../service.ts';
import { state } from '../state.ts';
import type { Claims } from '../tokens.ts';
import { endVisits, openVisit, participant, type Visit } from './visits.ts';

/** Answers only the patient whose visit it is. */
const forVisit =
  (answer: (visit: Visit, call: Call) => Answer): Handler =>
  (call) => {
    const visit = state.visits.find(
      ({ id, patientUid }) => id === call.path['sessionId'] && patientUid === call.claims['sub'],
    );
    return visit ? answer(visit, call) : [404];
  };

/** The video visits' service. */
export const telehealth: Service = {
  routes: {
    'GET /v1/patients/{patientUid}/sessions': ({ path, query }) => {
      const size = Number(query.get('PageSize') ?? 10);
      const first = (Number(query.get('PageNumber') ?? 1) - 1) * size;
      const items = state.visits
        .filter(({ patientUid }) => patientUid === path['patientUid'])
        .filter(({ status }) => query.get('Active') !== 'true' || status !== 'Ended')
        .slice(first, first + size);
      return [200, { items: items.map(summaryOf) }];
    },

    'POST /v1/patients/{patientUid}/sessions': ({ path: { patientUid = '' }, body }) => {
      const { createSessionRequest, appointmentIdentifier } = body as CreateTelehealthSessionBody;
      const appointment = state.appointments[patientUid]?.find(
        ({ rid, exceptionDate }) =>
          rid === appointmentIdentifier.rid && (exceptionDate ?? undefined) === appointmentIdentifier.exceptionDate,
      );
      if (!appointment) return [404];
      if (createSessionRequest.closeOpenSessions) endVisits(patientUid, appointment);
      return [200, openVisit(patientUid, appointment).id];
    },

    'GET /v1/patients/{patientUid}/sessions/{sessionId}': forVisit((visit, { claims }) => [
      200,
      recordOf(visit, claims),
    ]),

    'PUT /v1/patients/{patientUid}/sessions/{sessionId}': forVisit((visit, { body, claims }) => {
      const { sessionEvent } = body as SessionEventRequest;
      const own = visit.participants.find(({ externalId }) => externalId === externalIdOf(claims));
      if (sessionEvent === 'Leave') {
        if (own) visit.participants.splice(visit.participants.indexOf(own), 1);
        return [200];
      }
      if (visit.status === 'Ended') return [400, { errorMessage: 'This visit has ended.' }];
      const patient = own ?? participant(claims['name'], { externalId: externalIdOf(claims) });
      if (!own) visit.participants.push(patient);
      if (visit.status === 'Created') visit.status = 'Connected';
      if (sessionEvent === 'Start') patient.startedTime = new Date().toISOString();
      return [200, wayInto(visit, patient.attendeeId, claims)];
    }),

    'POST /v1/patients/{patientUid}/sessions/{sessionId}/requests': forVisit(() => [200]),
    'POST /v1/patients/{patientUid}/sessions/{sessionId}/transcribe/confirm': forVisit(() => [200]),
    'GET /v1/sessions/{sessionId}/events/all': forVisit(({ participants }) => [200, { participants }]),
    'GET /v1/sessions/{sessionId}/events': forVisit(() => [200, { items: [] }]),
    'POST /v1/sessions/{sessionId}/logs': forVisit(() => [204]),

    'GET /v1/telehealth/providers/ids': () => {
      const visits = Object.values(state.appointments)
        .flat()
        .filter(({ isTelehealthService }) => isTelehealthService);
      return [200, { items: [...new Set(visits.map(({ providerUid }) => providerUid))] }];
    },
  },
};

const externalIdOf = (claims: Claims) => String(claims['ptnrid']);

const summaryOf = ({ id, appointment: { rid, provider } }: Visit): SessionSummary => ({
  id,
  appointmentRid: rid,
  providerName: provider ?? '',
});

/** What the record of a visit and the way into it both tell. */
function aboutVisit({ appointment: { uid, provider }, startTime }: Visit, claims: Claims) {
  const fullNamePreferred = `${String(claims['name'])} ${String(claims['family_name'])}`;
  return {
    providerName: provider ?? '',
    appointmentUid: uid ?? '',
    startTime,
    telehealthPatients: [
      { patientRid: Number(claims['ptnrid']), name: { preferredName: String(claims['name']), fullNamePreferred } },
    ],
  };
}

const recordOf = (visit: Visit, claims: Claims): PatientSessionInfo => ({
  ...aboutVisit(visit, claims),
  id: visit.id,
  status: visit.status,
  roomName: `Room ${visit.id.slice(0, 4)}`,
  appointmentCheckInInfo: visit.appointment,
});

const wayInto = (visit: Visit, attendeeId: string, claims: Claims): JoinSessionResponse => ({
  ...aboutVisit(visit, claims),
  sessionId: visit.id,
  room: {
    meeting: { meetingId: `meeting-${visit.id}`, externalMeetingId: visit.id, mediaRegion: 'us-east-1' },
    attendee: { attendeeId, externalUserId: `Patient|${externalIdOf(claims)}|`, joinToken: randomUUID() },
  },
});
