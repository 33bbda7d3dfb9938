import { InjectionToken } from '@angular/core';
import {
  DefaultAudioVideoController,
  DefaultMeetingSession,
  type Destroyable,
  type DeviceControllerBasedMediaStreamBroker,
  type Logger,
  type MeetingSession,
  type MeetingSessionConfiguration,
  MeetingSessionStatus,
  MeetingSessionStatusCode,
} from 'amazon-chime-sdk-js';

interface Meeting {
  newestMicrophone: MediaStream;
  readonly meetingSessionContext: { activeAudioInput: MediaStream };
  replaceLocalAudio: (this: Meeting, microphone: MediaStream) => Promise<void>;
  handleMeetingSessionStatus: (this: Meeting, status: MeetingSessionStatus, error: Error | null) => boolean;
}

// The library remembers a new microphone only after it has replaced the old one, which takes a moment. A picture that
// starts or stops in that moment would bring the old one back, and nobody would hear the patient.
const meetings = DefaultAudioVideoController.prototype as unknown as Meeting;
const { replaceLocalAudio, handleMeetingSessionStatus } = meetings;
meetings.replaceLocalAudio = async function (microphone) {
  this.newestMicrophone = this.meetingSessionContext.activeAudioInput = microphone;
  await replaceLocalAudio.call(this, microphone);
  this.meetingSessionContext.activeAudioInput = this.newestMicrophone;
};

// The library gives a meeting up if the line is cut just while it opens. Now it tries again, as after any other cut. A
// refusal that comes as a message has the same code, but no error, and ends the visit at once. A meeting that refuses
// somebody by closing the line isn't told from a cut: the library tries again for a while before it gives up.
meetings.handleMeetingSessionStatus = function (status, error) {
  const isCut = error !== null && status.statusCode() === MeetingSessionStatusCode.SignalingBadRequest;
  const cut = new MeetingSessionStatus(MeetingSessionStatusCode.SignalingChannelClosedUnexpectedly);
  return handleMeetingSessionStatus.call(this, isCut ? cut : status, error);
};

export type VisitSession = MeetingSession & Destroyable;

/** Creates the meeting library's session. Tests replace it. */
export const createMeetingSession = new InjectionToken<
  (
    configuration: MeetingSessionConfiguration,
    logger: Logger,
    deviceController: DeviceControllerBasedMediaStreamBroker,
  ) => VisitSession
>('createMeetingSession', {
  providedIn: 'root',
  factory: () => (configuration, logger, deviceController) =>
    new DefaultMeetingSession(configuration, logger, deviceController),
});
