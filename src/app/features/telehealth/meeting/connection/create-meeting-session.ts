import { InjectionToken } from '@angular/core';
import {
  DefaultAudioVideoController,
  DefaultDeviceController,
  DefaultMeetingSession,
  DefaultVolumeIndicatorAdapter,
  type Destroyable,
  type DeviceControllerBasedMediaStreamBroker,
  type Logger,
  type MeetingSession,
  type MeetingSessionConfiguration,
  MeetingSessionStatus,
  MeetingSessionStatusCode,
  MonitorTask,
  type RealtimeSubscribeToAttendeeIdPresenceCallback,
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

// The library gives a meeting up if the connection is cut just while it opens. Now it tries again, as after any other cut. A
// refusal that comes as a message has the same code, but no error, and ends the visit at once. A meeting that refuses
// somebody by closing the connection isn't told from a cut: the library tries again for a while before it gives up.
meetings.handleMeetingSessionStatus = function (status, error) {
  const isCut = error !== null && status.statusCode() === MeetingSessionStatusCode.SignalingBadRequest;
  const cut = new MeetingSessionStatus(MeetingSessionStatusCode.SignalingChannelClosedUnexpectedly);
  return handleMeetingSessionStatus.call(this, isCut ? cut : status, error);
};

interface PeopleList {
  readonly realtimeController: { realtimeSetAttendeeIdPresence: RealtimeSubscribeToAttendeeIdPresenceCallback };
  cleanUpState: (this: PeopleList, people: object) => void;
}

// After a lost connection, the library reports everybody who is missing as gone: a provider who has lost it, too, would
// end the visit. Now they count as dropped, and have time to come back.
const peopleList = DefaultVolumeIndicatorAdapter.prototype as unknown as PeopleList;
const { cleanUpState } = peopleList;
peopleList.cleanUpState = function (people) {
  const { realtimeController } = this;
  const reportDropped: RealtimeSubscribeToAttendeeIdPresenceCallback = (id, isPresent, who, _, place) => {
    realtimeController.realtimeSetAttendeeIdPresence(id, isPresent, who, true, place);
  };
  cleanUpState.call({ ...this, realtimeController: { realtimeSetAttendeeIdPresence: reportDropped } }, people);
};

// When the service closes the connection with a reason, the library notices only after 25 seconds of silence. Now it connects
// again at once, as after a cut. The app itself closes the connection without a reason, which comes back as 1000 or 1005.
const monitor = MonitorTask.prototype as unknown as { isUnexpectedsignalingCloseCode: (code: number) => boolean };
monitor.isUnexpectedsignalingCloseCode = (code) => code !== 1000 && code !== 1005;

interface Devices {
  readonly activeDevices: { readonly audio?: { readonly stream: MediaStream } };
  /** Whether sounds pass through the noise suppression. */
  readonly useWebAudio: boolean;
  attachAudioInputStreamToAudioContext: (microphone: MediaStream) => void;
  getMediaStreamDestinationNode: () => MediaStreamAudioDestinationNode;
  acquireAudioInputStream: (this: Devices) => Promise<MediaStream>;
}

// A meeting without a microphone begins in silence. The library would first wait for a microphone that is being opened,
// and give the meeting up if the browser's question about it stands. Now the silence is there at once.
const devices = DefaultDeviceController.prototype as unknown as Devices;
devices.acquireAudioInputStream = function () {
  const microphone = this.activeDevices.audio?.stream;
  const sound = microphone ?? DefaultDeviceController.createEmptyAudioDevice();
  if (!this.useWebAudio) return Promise.resolve(sound);
  if (!microphone) this.attachAudioInputStreamToAudioContext(sound);
  return Promise.resolve(this.getMediaStreamDestinationNode().stream);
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
