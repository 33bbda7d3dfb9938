export const BiometricErrorCode = {
  BIOMETRIC_UNKNOWN_ERROR: -100,
  BIOMETRIC_UNAVAILABLE: -101,
  BIOMETRIC_AUTHENTICATION_FAILED: -102,
  BIOMETRIC_SDK_NOT_SUPPORTED: -103,
  BIOMETRIC_HARDWARE_NOT_SUPPORTED: -104,
  BIOMETRIC_PERMISSION_NOT_GRANTED: -105,
  BIOMETRIC_NOT_ENROLLED: -106,
  BIOMETRIC_INTERNAL_PLUGIN_ERROR: -107,
  BIOMETRIC_DISMISSED: -108,
  BIOMETRIC_PIN_OR_PATTERN_DISMISSED: -109,
  BIOMETRIC_SCREEN_GUARD_UNSECURED: -110,
  BIOMETRIC_LOCKED_OUT: -111,
  BIOMETRIC_LOCKED_OUT_PERMANENT: -112,
  BIOMETRIC_SECRET_NOT_FOUND: -113,
} as const;
export type BiometricErrorCode = (typeof BiometricErrorCode)[keyof typeof BiometricErrorCode];

/** The phone didn't recognise its owner, or couldn't ask. */
export class BiometricError extends Error {
  constructor(readonly code: BiometricErrorCode) {
    super(`Biometrics failed: ${String(code)}`);
  }
}

/** The tokens stored for the biometric sign-in have expired. */
export class BiometricTokenExpiredError extends Error {}
