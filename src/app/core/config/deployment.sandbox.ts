import type { Deployment } from './deployment-type';

// Its port is the app's plus 100, so that each worker of the walks has a practice of its own.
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

// Online until the browser reports a change: the sandbox answers even without a network.
let isOnline = true;
for (const change of ['online', 'offline']) addEventListener(change, () => (isOnline = change === 'online'));
Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => isOnline });
