/*
 * Builds the settings that are compiled into the app: shared defaults first, then this
 * deployment's values over them. The spread is shallow and the later key wins, so
 * `NOTIFICATION_SERVICE_URL` ends as the deployment's address, while `featureFlags` and `logging`
 * must spread their shared part again or lose its keys. The address for logs is `API_BASE_PATH`
 * plus "/v1/logs"; `AppSettingsService` compares stored settings with that same pattern, so the
 * two must change together.
 */
import { InjectionToken } from '@angular/core';
import { LogLevel } from '../logging/log-level';
import { deployment } from './deployment';

/**
 * Settings that all apps of the maker share. This app doesn't read `API_VERSION`, `enableSourceMaps`, `metrics`,
 * `patientPortal`, and the empty addresses that `appEnvironment` doesn't fill: a change there does nothing.
 */
export const sharedEnvironment = {
  production: true,
  API_VERSION: '1.0',
  NOTIFICATION_SERVICE_URL: 'http://10.0.0.1',
  PROSPECT_API_BASE: '',
  SECURE_MESSAGING_API_BASE: '',
  TREATMENT_API_BASE: '',
  PRACTICE_API_BASE: '',
  FORM_SERVICE_BASE_PATH: '',
  FORM_API_BASE: '',
  PATIENT_LIST_API_BASE: '',
  SCHEDULER_CACHE_API_BASE: '',
  TELEHEALTH_WEB_API_BASE: '',
  MEASURE_API_BASE: '',
  STATIC_ASSETS_URL: deployment.webHost,
  logging: {
    disableConsoleLogging: false,
    logLevel: LogLevel.ERROR as LogLevel,
    enableSourceMaps: false,
    serverLoggingUrl: null as string | null,
  },
  featureFlags: {
    showShiftSelectionInListPicker: false,
    applyReadOnlyTabsWhenNotMakeReviewDecision: false,
  },
  metrics: { interval: 30_000 },
  serverLogging: { enabled: true } as { enabled: boolean; postIntervalMs?: number },
  patientPortal: { lockoutDurationMinutes: 15 },
};

/** The built-in settings. Those of runtime-config.js and of the device override them. */
export const appEnvironment = {
  ...sharedEnvironment,
  enableWebBiometricsForZuna: deployment.enableWebBiometricsForZuna,
  production: deployment.production,
  APP_BASE_PATH: '/',
  API_BASE_PATH: deployment.API_BASE_PATH,
  SECURE_MESSAGING_API_BASE: deployment.SECURE_MESSAGING_API_BASE,
  NOTIFICATION_SERVICE_URL: deployment.NOTIFICATION_SERVICE_URL,
  FORM_SERVICE_BASE_PATH: deployment.FORM_SERVICE_BASE_PATH,
  TELEHEALTH_WEB_API_BASE: deployment.TELEHEALTH_WEB_API_BASE,
  SCHEDULER_CACHE_API_BASE: deployment.SCHEDULER_CACHE_API_BASE,
  ANDROID_APP_ID: deployment.ANDROID_APP_ID,
  IOS_APP_ID: deployment.IOS_APP_ID,
  DEEP_LINKS: [deployment.linkDomain],
  rum: { applicationId: '', clientToken: '' }, // not read by this app
  DEFAULT_TIMEOUT_MS: 30_000,
  BLOB_FILE_TIMEOUT_MS: 420_000,
  featureFlags: {
    ...sharedEnvironment.featureFlags,
    TELEHEALTH_IN_APP_DEBUGGER: false,
    tarnelEsignatureEligible: true,
    enableResetPassword: true,
    useAdditionalDeepLinksForTesting: false,
  },
  PORTAL_BASE_URL: `${deployment.webHost}/zuna`,
  OLD_PORTAL_BASE_URL: `${deployment.webHost}/portal`,
  recaptcha: { siteKey: deployment.recaptchaSiteKey },
  SHOW_CLIENT_ERROR: false,
  TELEHEALTH_LOG_LEVEL: 4, // the meeting library's number for "off"
  logging: {
    ...sharedEnvironment.logging,
    serverLoggingUrl: `${deployment.API_BASE_PATH}/v1/logs` as string | null,
  },
  pendoConfig: { enabled: true },
};

/**
 * Follows the value, so a key added above also becomes part of `AppSettings`. The casts above keep
 * the type wider than the values: `serverLoggingUrl` may be null, and `serverLogging` may have a
 * `postIntervalMs`.
 */
export type AppEnvironment = typeof appEnvironment;

/**
 * Has no default factory, so injecting it fails unless a provider exists. `ConfigService` reads
 * it, but `AppSettingsService` and `serviceConfiguration` import `appEnvironment` directly:
 * another value provided here doesn't reach them.
 */
export const EnvironmentToken = new InjectionToken<AppEnvironment>('environment');
