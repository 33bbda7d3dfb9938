/*
 * Chooses the one implementation that the whole app gets through the token. On a phone the
 * platform decides, and in a browser the environment does.
 */
import { inject, InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { EnvironmentToken } from '../config/environment';
import { AndroidBiometricService } from './android-biometric-service';
import type { BiometricService } from './biometric-service';
import { DevBiometricsService } from './dev-biometrics-service';
import { IosBiometricService } from './ios-biometric-service';
import { NoopBiometricService } from './noop-biometric-service';

export const DeviceBiometrics = new InjectionToken<BiometricService>('BiometricService', {
  providedIn: 'root',
  factory: createBiometricService,
});

export function createBiometricService(): BiometricService {
  if (Capacitor.isNativePlatform()) {
    return Capacitor.getPlatform() === 'ios' ? new IosBiometricService() : new AndroidBiometricService();
  }
  // Reached only in a browser. `inject` works here because the token's factory runs in an
  // injection context; with the flag on and `production` true the answer is still the Noop
  // service.
  const { production, enableWebBiometricsForZuna } = inject(EnvironmentToken);
  return enableWebBiometricsForZuna && !production ? new DevBiometricsService() : new NoopBiometricService();
}
