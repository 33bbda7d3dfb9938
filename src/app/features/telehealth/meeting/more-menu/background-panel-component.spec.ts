/*
 * Taps the buttons of the rendered background panel and checks what reaches the store, the storage
 * and the camera. The store is the real one, while `open` replaces the camera controller, the
 * storage and the flag for a camera that is starting. Whether the person is a guest follows from
 * what the storage is filled with.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { fillStorage } from '../../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { BackgroundEffect } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { BackgroundPanelComponent } from './background-panel-component';

function open(isGuest = false) {
  const videoInputUpdating$ = new BehaviorSubject(false);
  const startCamera = vi.fn();
  const storage = fillStorage(isGuest ? { scope: 'guest' } : {});
  const store = vi.spyOn(storage, 'write');
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: MeetingMediaService, useValue: { videoInputUpdating$ } },
      { provide: AudioVideoController, useValue: { startCamera } },
      { provide: StorageHelper, useValue: storage },
    ],
  });
  const panel = TestBed.createComponent(BackgroundPanelComponent).nativeElement as HTMLElement;
  TestBed.tick();
  // Buttons are found by their translation key, as no translations are loaded. A name that matches
  // no button taps nothing and raises no error.
  const tap = (name: string) => {
    const choices = [...panel.querySelectorAll<HTMLElement>('.choices > button')];
    choices.find(({ textContent }) => textContent.trim() === `telehealth.backgrounds.${name}`)?.click();
  };
  const visit = TestBed.inject(TelehealthStore);
  const chosen = visit.selectSignal(TelehealthSelectors.backgroundEffect);
  return { tap, visit, chosen, store, startCamera, videoInputUpdating$ };
}

it('keeps a choice for the next visit, once', () => {
  const { tap, chosen, store } = open();
  // None is in force from the start and the second Beach repeats the first, so four taps lead to
  // two writes.
  for (const name of ['None', 'Beach', 'Beach', 'Loft']) tap(name);
  expect(chosen().background?.name).toBe('Loft');
  expect(store.mock.calls.map(([, effect]) => (effect as BackgroundEffect).background?.name)).toEqual([
    'Beach',
    'Loft',
  ]);
});

it('forgets a guest’s choice with the visit', () => {
  const { tap, chosen, store } = open(true);
  tap('Blur');
  expect(chosen().effectType).toBe('Blur');
  expect(store).not.toHaveBeenCalled();
});

it('takes no other choice while the camera starts', () => {
  const { tap, chosen, videoInputUpdating$ } = open();
  // The signal behind `isUpdating` follows the subject at once, so the tap is turned down without
  // a render in between.
  videoInputUpdating$.next(true);
  tap('Blur');
  expect(chosen().effectType).toBe('None');
});

it('changes the picture of a patient who hides it from themselves, too', () => {
  const { tap, visit, startCamera } = open();
  visit.dispatch(TelehealthActions.ENABLE_CAMERA({ enabled: true }));
  tap('Blur');
  expect(startCamera).not.toHaveBeenCalled(); // the tile with the patient's own picture starts it
  visit.dispatch(TelehealthActions.UPDATE_HIDE_SELF({ hideSelf: true }));
  // Blur is in force by now, so None counts as a change. With the camera on and the own picture
  // hidden, this tap is the one that starts the camera.
  tap('None');
  expect(startCamera).toHaveBeenCalledTimes(1);
});
