/*
 * Checks how the feature flags are read for one practice: who a flag is on for, what happens
 * without an answer, and which extra values come with a flag. `flagsOf` sets up the injector with
 * a made-up flag document, and the tests then ask the services built from it.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, NEVER, type Observable, of } from 'rxjs';
import { PortalFeatureFlagsApi } from '../../../api/portal/portal-feature-flags-api';
import { UserContextService } from '../../../core/session/user-context-service';
import {
  defaultSignalStrengthConfiguration,
  SignalStrengthConfigurationService,
} from './signal-strength-configuration-service';
import { TelehealthFeatureFlagService } from './telehealth-feature-flag-service';

const everybody = { enableForEveryone: true, clientRids: [] };
const onlyClient = (clientRid: number) => ({ enableForEveryone: false, clientRids: [clientRid] });

/**
 * The user always belongs to practice 7, so a flag for client 8 is off here. `document$` can be
 * replaced to imitate a server that doesn't answer.
 */
function flagsOf(document: object, document$: Observable<object> = of(document)): TelehealthFeatureFlagService {
  TestBed.configureTestingModule({
    providers: [
      { provide: PortalFeatureFlagsApi, useValue: { getTelehealthFeatureFlag: () => document$ } },
      { provide: UserContextService, useValue: { clientId$: of(7) } },
    ],
  });
  return TestBed.inject(TelehealthFeatureFlagService);
}

// The button needs both flags. One that is missing from the document counts as off, even if the
// other is on for everybody.
it.each([
  [true, { enableAudioButton: everybody, enableChatButtonRelocation: onlyClient(7) }],
  [false, { enableAudioButton: everybody, enableChatButtonRelocation: onlyClient(8) }],
  [false, { enableAudioButton: everybody }],
  [false, { enableChatButtonRelocation: everybody }],
])('has the audio button: %s, with %o', async (hasButton, document) => {
  expect(await firstValueFrom(flagsOf(document).hasEnableAudioButton())).toBe(hasButton);
});

it('is off after five seconds without an answer', async () => {
  // The clock must be faked before `firstValueFrom` subscribes, or the five seconds would run in
  // real time.
  vi.useFakeTimers();
  const isOn = firstValueFrom(flagsOf({}, NEVER).hasUseVP9());
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  expect(await isOn).toBe(false);
});

it('reads the models without the audio button, whatever else is in the list', async () => {
  // Of the four entries only the first is a usable name; it comes back trimmed and in lower case.
  const flags = flagsOf({ enableAudioButton: { ...everybody, hideForDeviceModels: [' SM-A125F ', '', 7, null] } });
  expect(await firstValueFrom(flags.getAudioButtonHideForDeviceModels())).toEqual(['sm-a125f']);
});

it.each([
  [7, 300],
  [8, defaultSignalStrengthConfiguration.rttWeakThreshhold],
])('takes the thresholds of practice %d', async (clientRid, rttWeakThreshhold) => {
  // Called only to set up the injector, from which the next line takes the configuration service.
  // Practice 8 doesn't match the user, so the default threshold stays.
  flagsOf({ signalStrengthConfiguration: { ...onlyClient(clientRid), rttWeakThreshhold: 300 } });
  const configuration = await firstValueFrom(TestBed.inject(SignalStrengthConfigurationService).read());
  expect(configuration.rttWeakThreshhold).toBe(rttWeakThreshhold);
});
