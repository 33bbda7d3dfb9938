import type { MeetingSessionStatus, MeetingSessionStatusCode } from 'amazon-chime-sdk-js';

// The meeting library's numbers, checked by its types: importing them would load its code.
const audioJoinedFromAnotherDevice = 2 satisfies MeetingSessionStatusCode.AudioJoinedFromAnotherDevice;
const meetingEnded = 5 satisfies MeetingSessionStatusCode.MeetingEnded;

/** Whether the meeting is over for this device, whatever it tries. */
export function isSessionEndedStatusCode(code: number): boolean {
  return code === meetingEnded || code === audioJoinedFromAnotherDevice;
}

/** As plain data, for the log. */
export function summarizeSessionStatus(status: MeetingSessionStatus) {
  return {
    sessionStatusCode: status.statusCode(),
    isFailure: status.isFailure(),
    isTerminal: status.isTerminal(),
    isAudioConnectionFailure: status.isAudioConnectionFailure(),
  };
}
