import type { GuestTokenRequest } from '../../src/app/api/portal/sign-in.ts';
import type { GuestJoinRequest, GuestLinkInfo } from '../../src/app/api/telehealth/guest.ts';
import type { GuestTranscribeConfirmBody } from '../../src/app/api/telehealth/transcription.ts';
import { wayIntoMeeting } from '../meeting/meeting.ts';
import type { Answer, Call, Handler, Routes } from '../service.ts';
import { state } from '../state.ts';
import { sign } from '../tokens.ts';
import { appointmentBehind } from './guest-links.ts';
import type { Guest, Visit } from './telehealth-state.ts';
import { aboutVisit, participant, runningVisitOf } from './visits.ts';

/** For guests without a session: a token for their link. */
export const guestSignInRoutes: Routes = {
  'POST /v1/oauth/guest-token': ({ body }) => {
    const { linkId, guestId } = body as GuestTokenRequest;
    if (!appointmentBehind(linkId)) return [401];
    if (!state.guests.some((guest) => guest.guestId === guestId && guest.linkId === linkId))
      state.guests.push({ guestId, linkId, name: '', isAsking: false });
    return [200, { token: sign({ scope: 'guest', sub: guestId, linkId }) }];
  },
};

/** Answers guests only about the visit behind their own link. */
const forGuest =
  (answer: (visit: Visit, guest: Guest, call: Call) => Answer): Handler =>
  (call) => {
    const { sub, linkId } = call.claims;
    const guest = state.guests.find((one) => one.guestId === sub && one.linkId === linkId);
    const appointment = appointmentBehind(linkId);
    const visit = appointment && runningVisitOf(appointment);
    const isOwn = [undefined, sub].includes(call.path['guestId']) && visit?.id === call.path['sessionId'];
    return visit && guest && isOwn ? answer(visit, guest, call) : [404];
  };

export const guestRoutes: Routes = {
  'GET /v1/guest-access/{linkId}': ({ path: { linkId }, claims }) => {
    const appointment = linkId === claims['linkId'] ? appointmentBehind(linkId) : undefined;
    if (!appointment) return [404];
    const visit = runningVisitOf(appointment);
    const { rid, provider, facilityName, startUtc } = appointment;
    const providerName = provider ?? '';
    const answer: GuestLinkInfo = {
      guestLobbyAppointment: {
        rid,
        providerName,
        facilityName: facilityName ?? '',
        start: startUtc,
        isTelehealthService: true,
      },
      telehealthSession: visit ? { id: visit.id, status: visit.status, providerName } : null,
    };
    return [200, answer];
  },

  'POST /v1/guest/{guestId}/sessions/{sessionId}/request': forGuest((_, guest, { body }) => {
    guest.name = (body as GuestJoinRequest).guestName;
    guest.isAsking = true;
    return [200];
  }),

  'PUT /v1/guest/{guestId}/sessions/{sessionId}': forGuest((visit, { guestId }, { headers, body }) => {
    const { guestName: name } = body as GuestJoinRequest;
    const known = visit.participants.find(({ externalId }) => externalId === guestId);
    const me = known ?? participant(name, { externalId: guestId });
    if (!known) visit.participants.push(me);
    const room = wayIntoMeeting(`ws://${String(headers.host)}`, {
      meetingId: visit.id,
      attendeeId: me.attendeeId,
      externalUserId: `Guest|${guestId}|${name}`,
    });
    return [200, { ...aboutVisit(visit), sessionId: visit.id, room }];
  }),

  'POST /v1/guest/{guestId}/sessions/{sessionId}/transcribe/confirm': forGuest((_, guest, { body }) => {
    guest.agrees = (body as GuestTranscribeConfirmBody).accepted;
    return [200];
  }),
  'GET /v1/sessions/{sessionId}/events/all': forGuest(({ participants }) => [200, { participants }]),
  'POST /v1/sessions/{sessionId}/logs': forGuest((visit, _, { body }) => {
    visit.events.push(...(body as { logs: Visit['events'] }).logs);
    return [204];
  }),
};
