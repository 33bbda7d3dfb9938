/** The topics of messages between the participants of a meeting. The comments say what a message holds. */
export const DataMessageTopic = {
  /** {attendeeId, isMuted}: the provider mutes or unmutes one participant. */
  audioParticipant: 'audioParticipantTopic',
  /** {senderId, isMuted}: the provider mutes or unmutes everybody else. */
  audioAllParticipant: 'audioAllParticipantTopic',
  /** {attendeeId} */
  removeParticipant: 'removeAttendeeTopic',
  /** What the participants may do: `RemotePreferences`. */
  preferencesChanged: 'preferencesChanged',
  /** Fields of `SharingAttribute`. */
  isActiveWhiteboard: 'isActiveWhiteboardTopic',
  /** A list of `WhiteboardShape`. */
  whiteboardData: 'whiteboardDataTopic',
  /** A `TelehealthChatMessage`. */
  chatData: 'chatDataTopic',
  /** {width, height} of what is shared. */
  sharingResolution: 'sharingResolution',
  /** {attendeeId, isSpotlight} */
  spotlight: 'spotlight',
  /** {attendeeId, isPortrait} */
  deviceInfo: 'deviceInfo',
  /** The sender's own patient record. */
  newAttendee: 'newAttendee',
  /** {attendeeId, isAudioValid} */
  isAudioValid: 'isAudioValid',
  /** {status, consentId} */
  transcriptionStatusChanged: 'transcriptionStatusChanged',
  /** {accepted, attendeeId, name, consentId} */
  attendeeConfirmRecording: 'attendeeConfirmRecording',
  /** {attendeeId}: the phone muted that participant's microphone. */
  audioInputMuteStateExternalChange: 'audioInputMuteStateExternalChange',
} as const;
export type DataMessageTopic = (typeof DataMessageTopic)[keyof typeof DataMessageTopic];
