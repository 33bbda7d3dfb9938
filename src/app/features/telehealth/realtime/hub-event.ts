export interface HubEvent {
  /** The session's id. */
  readonly id?: string;
  readonly providerName?: string;
  /** The provider's answer to a patient who has asked to join: true lets the patient in. */
  readonly admittedRequestJoin?: boolean;
}

export type HubCallback = (event: HubEvent) => void;
