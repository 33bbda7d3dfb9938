/** Somebody in a visit, as the server counts them. */
export interface ParticipantSummary {
  attendeeId: string;
  externalId?: string;
  name: string;
  isHost: boolean;
  /** "0001-01-01T00:00:00" while the participant has not started. */
  startedTime?: string | null;
  enabledChat: boolean;
}
