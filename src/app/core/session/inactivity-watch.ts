/** Signs out whoever leaves the phone alone. */
export abstract class InactivityWatch {
  /** From zero. */
  abstract start(): void;
  /** For somebody who is busy where the app hears no touch. */
  abstract pause(): void;
  /** From zero; or too late: who was away for an hour is signed out, and the answer is false. */
  abstract endPause(): Promise<boolean>;
  /** The end of a pause waits for it: on the way into a visit a form closes before the visit is there. */
  abstract holdUntil(arrival: Promise<unknown>): void;
  /** A phone that slept may come back with a session whose time is over: true once that has ended. */
  abstract endOverdue(): Promise<boolean>;
}
