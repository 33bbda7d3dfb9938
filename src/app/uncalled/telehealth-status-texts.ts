/** Texts about the state of a meeting, for apps without a dictionary. The provider (`isHost`) reads other words. */
export const TelehealthStatusTexts = {
  // This text and the next depend on the reader, so they are functions and must be called:
  // `RECONNECTING(true)` gives "Reconnecting to your session". The others are plain strings.
  RECONNECTING: (isHost: boolean) => (isHost ? 'Reconnecting to your session' : 'Reconnecting to your provider'),
  // HTML shows the line breaks in these texts as spaces, unless the element's `white-space` style
  // keeps them.
  CONNECTION_TIMEOUT: (isHost: boolean) =>
    isHost
      ? "Connection timeout. \nSorry, it looks like you've lost connection due to a poor network. Please check your network connection and try rejoining the call."
      : 'Connection lost \n\nReturning to ZUNA \nPlease click Join to reconnect.',
  ENDED: 'The telehealth session has ended.',
  HOST_HAS_ENDED: 'The host has ended this telehealth session.',
  JOINED_FROM_ANOTHER_DEVICE:
    'You have joined the session on another device, so this session has been closed on your current device.',
  REMOVED_BY_HOST: "You've been removed from this telehealth meeting.",
  HOST_LEAVE_WAITING_ROOM: 'The host leave waiting room',
  MEETING_ENDED: 'This meeting has ended',
} as const;
