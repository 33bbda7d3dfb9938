import type { ParticipantSummary } from '../../../api/telehealth/participant';

/** What the server gives as start time of somebody who hasn't started. */
export const unsetStartedTime = '0001-01-01T00:00:00';

const unsetDay = unsetStartedTime.slice(0, 10);

export function hasHostStarted(participants: readonly ParticipantSummary[]): boolean {
  // Only the day counts: some answers add a zone or fractions of a second to the time.
  return participants.some(({ isHost, startedTime }) => isHost && !!startedTime && !startedTime.startsWith(unsetDay));
}
