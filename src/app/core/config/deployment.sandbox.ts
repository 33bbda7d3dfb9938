import type { Deployment } from './deployment-type';

// The practice listens a hundred ports above the app, so that each worker of the walks has its own.
const sandbox = `http://${location.hostname}:${String(Number(location.port) + 100)}`;

export const deployment: Deployment = {
  production: false,
  enableWebBiometricsForZuna: true,
  API_BASE_PATH: `${sandbox}/portal`,
  SECURE_MESSAGING_API_BASE: `${sandbox}/messages`,
  NOTIFICATION_SERVICE_URL: `${sandbox}/notifications`,
  FORM_SERVICE_BASE_PATH: `${sandbox}/forms`,
  TELEHEALTH_WEB_API_BASE: `${sandbox}/telehealth`,
  SCHEDULER_CACHE_API_BASE: `${sandbox}/scheduler`,
  webHost: `${sandbox}/web`,
  linkDomain: location.host,
  ANDROID_APP_ID: 'com.example.zuna',
  IOS_APP_ID: 'id0000000000',
  iosBundleId: 'com.example.zuna',
  appStoreBase: sandbox,
  nearestMediaRegionUrl: `${sandbox}/meeting/nearest-region`,
  deviceCheckUrl: `${sandbox}/device-check`,
  recaptchaSiteKey: '',
  pendoApiKey: '',
};

// A browser says "offline" on a machine without any network but its own. The practice answers there all the same:
// only a line that is lost after the start counts.
let isOnline = true;
for (const change of ['online', 'offline']) addEventListener(change, () => (isOnline = change === 'online'));
Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => isOnline });
