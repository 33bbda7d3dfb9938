import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { PortalFeatureFlagsApi } from '../api/portal/portal-feature-flags-api';
import { fillStorage } from '../core/storage/fill-storage.testing';
import {
  defaultSignalStrengthConfiguration,
  SignalStrengthConfigurationService,
} from './signal-strength-configuration-service';

it.each([
  [7, 300],
  [8, defaultSignalStrengthConfiguration.rttWeakThreshhold],
])('takes the thresholds of practice %d', async (clientRid, rttWeakThreshhold) => {
  // The signed-in practice is 7 in both rows, and only the flag's list changes: [7] gives the
  // flag's own 300, [8] leaves the default of 400.
  fillStorage({ ClientCustomClaim: 7 });
  const toggle = { enableForEveryone: false, clientRids: [clientRid] };
  const getTelehealthFeatureFlag = () => of({ signalStrengthConfiguration: { ...toggle, rttWeakThreshhold: 300 } });
  TestBed.configureTestingModule({
    providers: [{ provide: PortalFeatureFlagsApi, useValue: { getTelehealthFeatureFlag } }],
  });
  const configuration = await firstValueFrom(TestBed.inject(SignalStrengthConfigurationService).read());
  expect(configuration.rttWeakThreshhold).toBe(rttWeakThreshhold);
});
