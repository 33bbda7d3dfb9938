/*
 * Checks what the camera gets for each chosen background, and when the patient is told that the
 * room shows. The store, `CameraBackground` and `VideoFilterService` are real; the phone, the
 * toasts, the network and the video processor are replaced. Most tests load the processor with
 * `initialize` first, then call `choose`, which sets the effect and asks for a device. A null
 * result stands for the plain camera.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { VideoFxProcessor } from 'amazon-chime-sdk-js';
import { ToastService } from '../../../../base/feedback/toast-service';
import { pretendPhone } from '../../../../base/native/pretended-phone.testing';
import { AppLogger } from '../../../../core/logging/app-logger';
import { fillStorage } from '../../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { defaultBackgrounds } from './background-images';
import { CameraBackground } from './camera-background';
import { VideoFilterService } from './video-filter-service';

const beach = defaultBackgrounds.find(({ name }) => name === 'Beach');
const warn = vi.fn(() => Promise.resolve());
/**
 * The body is the requested address itself, so the data URL made from it shows which picture was
 * fetched.
 */
const answer = (text: string) => ({ ok: true, blob: () => Promise.resolve(new Blob([text])) }) as Response;
const setEffectConfig = vi.fn<(config: object) => Promise<void>>();
let storage: StorageHelper;
let orientation: string;

beforeEach(() => {
  storage = fillStorage();
  orientation = 'portrait-primary';
  // Reads the variable at each call, so a test can turn the phone halfway.
  pretendPhone({ system: 'android', answers: { 'ScreenOrientation.orientation': () => ({ type: orientation }) } });
  const nothing = () => undefined;
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ToastService, useValue: { warn } },
      { provide: AppLogger, useValue: { error: nothing, warn: nothing } },
    ],
  });
  vi.stubGlobal('MediaStream', Object); // the meeting library creates one for the changed picture
  vi.spyOn(VideoFxProcessor, 'isSupported').mockResolvedValue(true);
  vi.spyOn(VideoFxProcessor, 'create').mockResolvedValue({ setEffectConfig } as unknown as VideoFxProcessor);
  vi.spyOn(globalThis, 'fetch').mockImplementation((address) => Promise.resolve(answer(address as string)));
});
afterEach(() => {
  // `warn` and `setEffectConfig` are shared by all tests, and their calls would otherwise add up
  // from one to the next.
  vi.restoreAllMocks();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  pretendPhone({ system: 'web' });
});

function choose(effectType: 'None' | 'Blur' | 'Image') {
  // Without a `background` in the effect, `CameraBackground` blurs.
  const backgroundEffect = effectType === 'Image' && beach ? { effectType, background: beach } : { effectType };
  TestBed.inject(TelehealthStore).dispatch(TelehealthActions.BACKGROUND_EFFECTS({ backgroundEffect }));
  return TestBed.inject(CameraBackground).handleBackgroundEffect('front');
}

// Nothing calls `initialize` here, so a device that waited for the filter's answer would come only
// after the time limit of ten seconds.
it('changes nothing for a patient who has chosen nothing, and waits for nobody', async () => {
  expect(await choose('None')).toBeNull();
  expect(warn).not.toHaveBeenCalled();
});

it('fetches a picture once, and takes the one for how the phone is held', async () => {
  await TestBed.inject(VideoFilterService).initialize();
  expect(await choose('Image')).not.toBeNull();
  orientation = 'landscape-secondary';
  expect(await choose('Image')).not.toBeNull();
  const shown = setEffectConfig.mock.calls.map(([config]) => config);
  const withPicture = (address = '') => ({
    backgroundBlur: { isEnabled: false },
    backgroundReplacement: { isEnabled: true, backgroundImageURL: expect.stringContaining(btoa(address)) as string },
  });
  // The phone is upright for the first choice and lies on its side for the second, so the portrait
  // picture comes first.
  expect(shown).toMatchObject([withPicture(beach?.portraitPath), withPicture(beach?.path)]);
  // The first choice loads both pictures, and the second finds the landscape one in storage.
  // Fetching again would make four calls.
  expect(fetch).toHaveBeenCalledTimes(2);
});

it('says that the room shows when a picture is missing, and doesn’t keep the answer', async () => {
  await TestBed.inject(VideoFilterService).initialize();
  // Fails just one of the two pictures. That is enough to reject the pair, so nothing is written
  // to storage and the next choice fetches both again.
  vi.mocked(fetch).mockResolvedValueOnce(new Response('', { status: 404 }));
  expect(await choose('Image')).toBeNull();
  expect([warn.mock.calls.length, storage.read(StorageHelper.BackgroundsKey)]).toEqual([1, null]);
  expect(await choose('Image')).not.toBeNull();
});

it('hides the room of a patient who has chosen another background while the first one didn’t load', async () => {
  await TestBed.inject(VideoFilterService).initialize();
  let answerPicture: (answer: Response) => void = () => undefined;
  // Holds back the first picture until the test calls `answerPicture`.
  vi.mocked(fetch).mockReturnValueOnce(new Promise((resolve) => (answerPicture = resolve)));
  const first = choose('Image');
  // The picture must be under way before the effect changes, or the held answer wouldn't belong to
  // the first choice.
  await vi.waitFor(() => {
    expect(fetch).toHaveBeenCalled();
  });
  expect(await choose('Blur')).not.toBeNull();
  answerPicture(new Response('', { status: 404 }));
  // The failed load finds `Blur` in the store instead of `Image`, so the first call starts over
  // and returns a blurring device before it gets to the toast.
  expect(await first).not.toBeNull();
  expect(warn).not.toHaveBeenCalled();
  expect(setEffectConfig.mock.lastCall).toMatchObject([{ backgroundBlur: { isEnabled: true } }]);
});

it.each<[string, () => unknown]>([
  ['can’t do it', () => vi.mocked(VideoFxProcessor.isSupported).mockResolvedValue(false)],
  ['can’t load it', () => vi.mocked(VideoFxProcessor.create).mockRejectedValue(new Error('only NoOp'))],
  ['hears nothing from the vendor', () => vi.mocked(VideoFxProcessor.create).mockReturnValue(new Promise(() => null))],
])('says so once when a phone %s', async (_, breakIt) => {
  // Must come before the cameras start, so that their time limit and the pause between toasts both
  // run on the pretended clock.
  vi.useFakeTimers();
  breakIt();
  // Not awaited, because in the third case it never settles.
  void TestBed.inject(VideoFilterService).initialize();
  const cameras = Promise.all([choose('Blur'), choose('Blur')]); // the preview and the meeting both ask
  // Exactly the time limit in `CameraBackground`, which only the third case needs: the other two
  // get their answer from `initialize`. Both cameras then fail within the five seconds in which a
  // second toast is held back.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await cameras).toEqual([null, null]);
  expect(warn).toHaveBeenCalledTimes(1);
});

it('tries again with the next visit', async () => {
  const filters = TestBed.inject(VideoFilterService);
  const answers: boolean[] = [];
  filters.isSupportVideoFilter$.subscribe((isSupported) => answers.push(isSupported));
  vi.mocked(VideoFxProcessor.create).mockRejectedValueOnce(new Error('offline'));
  for (let visit = 0; visit < 3; visit++) await filters.initialize();
  // The first visit fails, the second loads the processor, and the third returns early because
  // there is one. The null sent before each attempt is filtered out.
  expect(answers).toEqual([false, true]);
  expect(VideoFxProcessor.create).toHaveBeenCalledTimes(2);
});
