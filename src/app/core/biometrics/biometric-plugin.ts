import type { GetSecureDataOptions, NativeBiometricPlugin } from '@capgo/capacitor-native-biometric';
import { BiometricAuthError } from '@capgo/capacitor-native-biometric/dist/esm/definitions';
import { nativePort } from '../../base/native/native-port';
import { BiometricError, BiometricErrorCode } from './biometric-errors';

/** The phone's plugin for biometrics. In a browser an empty object, whose methods nobody calls. */
export const biometricPlugin = () => nativePort('NativeBiometric', {} as NativeBiometricPlugin);

const errorCodes: Partial<Record<string, BiometricErrorCode>> = {
  [BiometricAuthError.UNKNOWN_ERROR]: BiometricErrorCode.BIOMETRIC_UNKNOWN_ERROR,
  [BiometricAuthError.USER_LOCKOUT]: BiometricErrorCode.BIOMETRIC_LOCKED_OUT,
  [BiometricAuthError.USER_TEMPORARY_LOCKOUT]: BiometricErrorCode.BIOMETRIC_LOCKED_OUT,
  [BiometricAuthError.NO_PROTECTED_CREDENTIALS_FOUND]: BiometricErrorCode.BIOMETRIC_SECRET_NOT_FOUND,
};

/** Reads the secret from the phone, which first asks for the patient's face or finger. */
export async function releaseSecret(plugin: NativeBiometricPlugin, options: GetSecureDataOptions): Promise<string> {
  try {
    return (await plugin.getSecureData(options)).value;
  } catch (failure) {
    const code = errorCodes[String((failure as { code?: unknown }).code)];
    throw code ? new BiometricError(code) : failure;
  }
}
