import type { TelehealthPatient } from './session';

export const SessionEvent = {
  Join: 'Join',
  Leave: 'Leave',
  Start: 'Start',
} as const;
export type SessionEvent = (typeof SessionEvent)[keyof typeof SessionEvent];

export interface SessionEventRequest {
  sessionEvent: SessionEvent;
  /** Only for `Start`. */
  eventData?: SessionStartedEventData;
}

export interface SessionStartedEventData {
  sessionId: string;
  meetingId: string;
  meetingExternalId: string;
  startDate: string;
  userAgent: string;
}

/** The way into the meeting, for patients and guests alike. */
export interface JoinSessionResponse {
  sessionId: string;
  startTime: string;
  room: MeetingRoom;
  appointmentUid?: string;
  providerName?: string;
  telehealthPatients?: TelehealthPatient[] | null;
}

/** Handed whole to the meeting library, which also reads fields that aren't named here. */
export interface MeetingRoom {
  meeting: {
    meetingId: string;
    externalMeetingId: string;
    mediaRegion: string;
    meetingFeatures?: { audio?: { echoReduction?: { value: string } } };
  };
  attendee: { attendeeId: string; externalUserId: string; joinToken: string };
}
