export interface MessageParticipant {
  name: string;
  participantId: string;
  /** "Patient" for the patient. */
  participantType: string;
  /** May start new threads. */
  canInitiate: boolean;
}

export interface Mailbox {
  persona: MessageParticipant;
}
