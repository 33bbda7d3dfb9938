/** What differs between the places where the app runs: service addresses, store ids, keys. */
export interface Deployment {
  readonly production: boolean;
  readonly enableWebBiometricsForZuna: boolean;
  readonly API_BASE_PATH: string;
  readonly SECURE_MESSAGING_API_BASE: string;
  readonly NOTIFICATION_SERVICE_URL: string;
  readonly FORM_SERVICE_BASE_PATH: string;
  readonly TELEHEALTH_WEB_API_BASE: string;
  readonly SCHEDULER_CACHE_API_BASE: string;
  /** The maker's web host, without a path: portals and static pictures live there. */
  readonly webHost: string;
  /** The domain that links to the app contain. */
  readonly linkDomain: string;
  readonly ANDROID_APP_ID: string;
  readonly IOS_APP_ID: string;
  readonly iosBundleId: string;
  /** Where Apple's App Store answers which version it offers. */
  readonly appStoreBase: string;
  /** Where the meeting service tells which of its regions is the nearest. */
  readonly nearestMediaRegionUrl: string;
  /** The meeting service's own page, where anybody can try out microphone and camera. */
  readonly deviceCheckUrl: string;
  readonly recaptchaSiteKey: string;
  /** Of the product analytics; without one their script is not loaded. */
  readonly pendoApiKey: string;
}
