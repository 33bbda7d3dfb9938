/*
 * Builds the development settings from the shared ones: these are spread in first, so a key
 * written below them replaces the shared value. The replacement goes one level deep, which is why
 * `logging` spreads its own shared part again: without that, its other settings would be lost.
 */
import { sharedEnvironment } from '../core/config/environment';
import { LogLevel } from '../core/logging/log-level';

const localServices = 'http://localhost:5000';
/**
 * Takes `metrics` out, so that the result lacks the key altogether.
 */
const { metrics, ...sharedWithoutMetrics } = sharedEnvironment;

/** Settings for development. */
export const sharedDevEnvironment = {
  ...sharedWithoutMetrics,
  production: false,
  NOTIFICATION_SERVICE_URL: localServices,
  PROSPECT_API_BASE: localServices,
  SECURE_MESSAGING_API_BASE: localServices,
  TREATMENT_API_BASE: localServices,
  PRACTICE_API_BASE: localServices,
  FORM_SERVICE_BASE_PATH: localServices,
  FORM_API_BASE: localServices,
  PATIENT_LIST_API_BASE: localServices,
  SCHEDULER_CACHE_API_BASE: localServices,
  TELEHEALTH_WEB_API_BASE: localServices,
  MEASURE_API_BASE: localServices,
  logging: { ...sharedEnvironment.logging, logLevel: LogLevel.DEBUG, enableSourceMaps: true },
  featureFlags: {
    tarnelEsignatureEligible: true,
    showShiftSelectionInListPicker: true,
    applyReadOnlyTabsWhenNotMakeReviewDecision: true,
  },
  rum: { applicationId: '', clientToken: '' },
  serverLogging: { enabled: true, postIntervalMs: 60_000 },
  inactivity: { warningMinutes: 30, logoffMinutes: 90 },
};
