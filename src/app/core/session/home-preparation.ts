/** Loads what the first page after the sign-in needs, while the sign-in is still under way. */
export abstract class HomePreparation {
  /** Loads the page's code. Called as soon as a password is sent. */
  abstract loadCode(): void;
  /** Fetches the feature flags. Needs the access token. */
  abstract askFlags(): void;
}
