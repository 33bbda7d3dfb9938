/** The deployment of this build. Builds for the sandbox replace this file by deployment.sandbox.ts. */
import type { Deployment } from './deployment-type';

/**
 * environment.ts copies most of these into `appEnvironment`, where runtime-config.js can override
 * the service addresses. Paths are appended directly, such as "/v1/logs" to `API_BASE_PATH` and
 * "/zuna" to `webHost`, so neither may end in a slash. `linkDomain` has no scheme.
 */
export const deployment: Deployment = {
  production: true,
  enableWebBiometricsForZuna: false,
  API_BASE_PATH: 'https://portal.example.com/api',
  SECURE_MESSAGING_API_BASE: 'https://messages.example.com',
  NOTIFICATION_SERVICE_URL: 'https://notifications.example.com',
  FORM_SERVICE_BASE_PATH: 'https://forms.example.com',
  TELEHEALTH_WEB_API_BASE: 'https://telehealth.example.com',
  SCHEDULER_CACHE_API_BASE: 'https://scheduler.example.com',
  webHost: 'https://www.example.com',
  linkDomain: 'www.example.com',
  ANDROID_APP_ID: 'com.example.zuna',
  IOS_APP_ID: 'id0000000000',
  iosBundleId: 'com.example.zuna',
  appStoreBase: 'https://itunes.apple.com',
  nearestMediaRegionUrl: 'https://nearest-media-region.l.chime.aws',
  deviceCheckUrl: 'https://meetings.example.com/check',
  recaptchaSiteKey: '',
  pendoApiKey: '',
};
