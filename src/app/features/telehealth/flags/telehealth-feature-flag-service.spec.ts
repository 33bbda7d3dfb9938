/*
 * Checks how the flag service turns the practice's document into answers for one client. The API
 * is replaced by an observable that each test chooses, and the stored claim makes 7 the client's
 * number.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, map, type Observable, of, timer } from 'rxjs';
import { PortalFeatureFlagsApi } from '../../../api/portal/portal-feature-flags-api';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { TelehealthFeatureFlagService } from './telehealth-feature-flag-service';

const everybody = { enableForEveryone: true, clientRids: [] };
/**
 * On for client 7 with onlyClient(7), off with onlyClient(8).
 */
const onlyClient = (clientRid: number) => ({ enableForEveryone: false, clientRids: [clientRid] });

function flagsOf(document: object, document$: Observable<object> = of(document)): TelehealthFeatureFlagService {
  fillStorage({ ClientCustomClaim: 7 });
  TestBed.configureTestingModule({
    providers: [{ provide: PortalFeatureFlagsApi, useValue: { getTelehealthFeatureFlag: () => document$ } }],
  });
  return TestBed.inject(TelehealthFeatureFlagService);
}

// The button needs both flags: the last two rows each lack one of them, and a missing flag counts
// as off.
it.each([
  [true, { enableAudioButton: everybody, enableChatButtonRelocation: onlyClient(7) }],
  [false, { enableAudioButton: everybody, enableChatButtonRelocation: onlyClient(8) }],
  [false, { enableAudioButton: everybody }],
  [false, { enableChatButtonRelocation: everybody }],
])('has the audio button: %s, with %o', async (hasButton, document) => {
  expect(await firstValueFrom(flagsOf(document).hasEnableAudioButton())).toBe(hasButton);
});

it('waits for an answer that takes long: home opens the waiting room as early as the practice wants', async () => {
  vi.useFakeTimers();
  const late$ = timer(20_000).pipe(map(() => ({ waitingRoomConfiguration: everybody })));
  // Subscribes at once, so the 20 seconds are already running on the fake clock when it is moved
  // on.
  const isOn = firstValueFrom(flagsOf({}, late$).hasDurationConfiguration());
  vi.advanceTimersByTime(20_000);
  vi.useRealTimers();
  expect(await isOn).toBe(true);
});

it('reads the models without the audio button, whatever else is in the list', async () => {
  // The first entry is trimmed and put in lower case, the empty one is dropped, and 7 and null go
  // because they aren't text.
  const flags = flagsOf({ enableAudioButton: { ...everybody, hideForDeviceModels: [' SM-A125F ', '', 7, null] } });
  expect(await firstValueFrom(flags.getAudioButtonHideForDeviceModels())).toEqual(['sm-a125f']);
});
