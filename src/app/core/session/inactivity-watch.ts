/** Signs out whoever leaves the phone alone. */
export abstract class InactivityWatch {
  /** From zero. */
  abstract start(): void;
  abstract pause(): void;
}
