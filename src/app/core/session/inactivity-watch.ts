/** Signs out whoever leaves the phone alone. */
export abstract class InactivityWatch {
  abstract pause(): void;
}
