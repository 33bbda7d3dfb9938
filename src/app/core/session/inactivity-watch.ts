/** Signs out patients who haven't touched the phone for a while. */
export abstract class InactivityWatch {
  /** Whether idle patients are signed out even in a visit, as when its end is on the screen. */
  abstract readonly forceIdle: boolean;
  /** Starts the watch, or starts it again from zero. */
  abstract start(): void;
  /** Stops the watch for up to an hour, while the app can't see the patient's touches. */
  abstract pause(): void;
  /** Starts the watch again. If the hour is over, signs the patient out and resolves with false. */
  abstract endPause(): Promise<boolean>;
  /** Makes `endPause` wait for `arrival`: on the way into a visit, a form closes before the visit has opened. */
  abstract holdUntil(arrival: Promise<unknown>): void;
  /** Ends a session whose time ran out while the phone was asleep. True if it did. */
  abstract endOverdue(): Promise<boolean>;
}
