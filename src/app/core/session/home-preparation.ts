/**
 * Brings what the first signed-in page needs while a sign-in is under way: after it, each piece would cost a round trip
 * of its own.
 */
export abstract class HomePreparation {
  /** Can begin as soon as somebody has sent a password. */
  abstract loadCode(): void;
  /** Needs the token. */
  abstract askFlags(): void;
}
