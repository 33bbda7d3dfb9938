/** Signs out whoever leaves the phone alone. */
export abstract class InactivityWatch {
  /** From zero. */
  abstract start(): void;
  abstract pause(): void;
  /** A phone that slept may come back with a session whose time is over: true once that has ended. */
  abstract endOverdue(): Promise<boolean>;
}
