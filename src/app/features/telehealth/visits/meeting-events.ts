import { BehaviorSubject } from 'rxjs';

const names = [
  'meetingStartRequested',
  'meetingStartSucceeded',
  'meetingReconnected',
  'meetingStartFailed',
  'meetingEnded',
  'meetingFailed',
  'attendeePresenceReceived',
  'audioInputSelected',
  'audioInputUnselected',
  'audioInputFailed',
  'videoInputSelected',
  'videoInputUnselected',
  'videoInputFailed',
  'signalingDropped',
  'receivingAudioDropped',
  'sendingAudioFailed',
  'sendingAudioRecovered',
  'backgroundFilterConfigSelected',
  'deviceLabelTriggerFailed',
  'audioVideoReconnecting',
  'connectedToAudioDevice',
  'reconnectTimeout',
  'videoTileWasRemoved',
  'connectionDidBecomePoor',
  'videoSendDidBecomeUnavailable',
  'connectionDidBecomeGood',
  'ConnectionHealthReconnect',
  'tileWillBePausedByDownlinkPolicy',
  'tileWillBeUnpausedByDownlinkPolicy',
  'providerMuteLocalAudio',
  'providerUnmuteLocalAudio',
  'connectionDidSuggestStopVideo',
  'resumeSession',
  'audioVideoDidStop',
  'signalingCloseCode',
  'signalingCloseReason',
  'signalingCloseWasClean',
] as const;

type Name = (typeof names)[number];

/** What can happen in a meeting; each value is its own name. */
export const MeetingEventName = Object.fromEntries(names.map((name) => [name, name])) as { readonly [N in Name]: N };
export type MeetingEventName = Name;

export interface MeetingEvent {
  /** A `MeetingEventName`, or one that the meeting library has added since. */
  readonly eventName: string;
  readonly [field: string]: unknown;
}

/** The last event of the meeting. */
export const meetingEventSubject = new BehaviorSubject<MeetingEvent | null>(null);

export const debugDataSubject = new BehaviorSubject<{ readonly data?: unknown } | null>(null);
export const debugMessageSubject = new BehaviorSubject<{ readonly message: string } | null>(null);

/** Called at the end of a visit, whose events must not affect the next one. */
export function clearMeetingEvents(): void {
  for (const subject of [meetingEventSubject, debugDataSubject, debugMessageSubject]) subject.next(null);
}

export function isNamedEventArray(value: unknown): value is { name: string }[] {
  const hasName = (one: unknown) => typeof (one as { name?: unknown } | null)?.name === 'string';
  return Array.isArray(value) && value.every(hasName);
}
