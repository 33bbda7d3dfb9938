import type { AppEnvironment } from './environment';

/** What the deployment wrote into runtime-config.js. */
export interface RuntimeConfig extends Partial<
  Pick<
    AppEnvironment,
    | 'API_BASE_PATH'
    | 'APP_BASE_PATH'
    | 'PRACTICE_API_BASE'
    | 'SCHEDULER_CACHE_API_BASE'
    | 'SECURE_MESSAGING_API_BASE'
    | 'FORM_SERVICE_BASE_PATH'
    | 'TELEHEALTH_WEB_API_BASE'
    | 'NOTIFICATION_SERVICE_URL'
    | 'rum'
    | 'serverLogging'
  >
> {
  featureFlags?: Partial<AppEnvironment['featureFlags']>;
  inactivity?: { warningMinutes: number; logoffMinutes: number };
}

declare global {
  interface Window {
    /** Set by runtime-config.js before the app's own scripts run. */
    tarnelRuntimeConfig?: RuntimeConfig;
    /** Set by a host page that uses another notification service. */
    deviceConfig?: { NOTIFICATION_SERVICE_URL?: string };
  }
}
