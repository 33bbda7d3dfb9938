export interface HubEvent {
  /** The session's id. */
  readonly id?: string;
  readonly providerName?: string;
  /** Whether the provider lets the patient in who asked to join. */
  readonly admittedRequestJoin?: boolean;
}

export type HubCallback = (event: HubEvent) => void;
