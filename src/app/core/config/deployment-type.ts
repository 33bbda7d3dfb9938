/** What differs between deployments: service addresses, store ids, keys. */
export interface Deployment {
  readonly production: boolean;
  readonly enableWebBiometricsForZuna: boolean;
  readonly API_BASE_PATH: string;
  readonly SECURE_MESSAGING_API_BASE: string;
  readonly NOTIFICATION_SERVICE_URL: string;
  readonly FORM_SERVICE_BASE_PATH: string;
  readonly TELEHEALTH_WEB_API_BASE: string;
  readonly SCHEDULER_CACHE_API_BASE: string;
  /** The web host of the portals and static pictures, without a path. */
  readonly webHost: string;
  /** The domain of mailed links that open the app. */
  readonly linkDomain: string;
  readonly ANDROID_APP_ID: string;
  readonly IOS_APP_ID: string;
  readonly iosBundleId: string;
  /** Where Apple's App Store tells an app's latest version. */
  readonly appStoreBase: string;
  /** Where the meeting service names its nearest region. */
  readonly nearestMediaRegionUrl: string;
  /** The meeting service's page for trying out microphone and camera. */
  readonly deviceCheckUrl: string;
  readonly recaptchaSiteKey: string;
  /** Without it, the product analytics don't load. */
  readonly pendoApiKey: string;
}
