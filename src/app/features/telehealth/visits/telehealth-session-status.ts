/** Where the visit stands on this device. The server has a status of its own: `SessionStatusEnum`. */
export const TelehealthSessionStatus = {
  /** No visit prepared. */
  Init: 'init',
  /** The session is known; nobody has asked to join yet. */
  Standby: 'standby',
  /** The provider must let the patient in. */
  WaitingForApproval: 'waiting-for-approval',
  Admitted: 'admitted',
  Denied: 'denied',
  Connecting: 'connecting',
  /** In the meeting. */
  Started: 'started',
  /** A visit from before the app was closed has been restored. */
  Resuming: 'resuming',
  /** The patient left, or the meeting stopped. */
  Ended: 'ended',
  /** Over for everybody, or the patient joined from another device. */
  ForcedEnded: 'forced-ended',
  /** The provider removed the patient. */
  Kicked: 'kicked',
  /** The waiting room ran past the end of the appointment. */
  Timeout: 'timeout',
  /** Never set. */
  Waiting: 'waiting',
} as const;
export type TelehealthSessionStatus = (typeof TelehealthSessionStatus)[keyof typeof TelehealthSessionStatus];

interface Meaning {
  /** The patient hasn't been let in: the visit can still be prepared again. */
  readonly isAtDoor: boolean;
  readonly endsVisit: boolean;
  /** What happens to the saved visit, which the app returns to when it is started again. */
  readonly savedVisit: 'written' | 'kept' | 'removed';
}

const onTheWay: Meaning = { isAtDoor: false, endsVisit: false, savedVisit: 'removed' };
const atDoor: Meaning = { ...onTheWay, isAtDoor: true };
const over: Meaning = { isAtDoor: false, endsVisit: true, savedVisit: 'removed' };

export const statusMeanings: Readonly<Record<TelehealthSessionStatus, Meaning>> = {
  init: { ...atDoor, savedVisit: 'kept' },
  standby: atDoor,
  'waiting-for-approval': atDoor,
  admitted: onTheWay,
  denied: over,
  connecting: onTheWay,
  started: { ...onTheWay, savedVisit: 'written' },
  resuming: { ...onTheWay, savedVisit: 'kept' },
  ended: over,
  'forced-ended': over,
  kicked: over,
  timeout: over,
  waiting: onTheWay,
};
