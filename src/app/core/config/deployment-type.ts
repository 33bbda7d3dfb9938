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
  /** The address at which Apple's App Store tells the latest version of an app. */
  readonly appStoreBase: string;
  /** The address at which the meeting service names its nearest region. */
  readonly nearestMediaRegionUrl: string;
  /** The meeting service's page for trying out microphone and camera. */
  readonly deviceCheckUrl: string;
  readonly recaptchaSiteKey: string;
  /** The key of the product analytics. Without one its script isn't loaded. */
  readonly pendoApiKey: string;
}
