/** The hub's name: the last part of its address. */
export const tarnelHub = 'tarnelHub';

/**
 * Two keys differ from their values: ProviderAdmittedOrDenied stands for
 * 'AdmitOrDenyRequestJoinSession', so pass the value, not the key's name.
 */
export const TelehealthHubEvent = {
  TelehealthSessionStarted: 'TelehealthSessionStarted',
  TelehealthSessionEnded: 'TelehealthSessionEnded',
  ProviderJoined: 'ProviderJoined',
  ProviderStarted: 'ProviderStarted',
  ChatRoomEnabled: 'ChatRoomEnabled',
  SessionEndedByAnother: 'SessionEndedByAnother',
  SessionJoinRequestSent: 'TelehealthSendRequestJoinSession',
  ProviderAdmittedOrDenied: 'AdmitOrDenyRequestJoinSession',
  SendChatMessage: 'SendChatMessage',
} as const;
/**
 * The union of the values: 'TelehealthSendRequestJoinSession' fits, 'SessionJoinRequestSent'
 * doesn't.
 */
export type TelehealthHubEvent = (typeof TelehealthHubEvent)[keyof typeof TelehealthHubEvent];
