import { inject } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { ScreenOrientationPlugin } from '@capacitor/screen-orientation';
import type { CameraPreviewPlugin } from '@capacitor-community/camera-preview';
import type { KeepAwakePlugin } from '@capacitor-community/keep-awake';
import { Platform } from '@ionic/angular/platform';
import { isBehindSignIn } from './base/helpers/route-url-helpers';
import { onBackKey } from './base/native/back-key';
import { nativePort } from './base/native/native-port';
import { appRoutePaths } from './core/routes/app-route-paths';
import { mindPhoneEdges } from './phone-edges';

/**
 * Lets the phone sleep, and turns off the camera under the page. Both outlive a reload of the page, as by an iPhone
 * that needed the memory.
 */
export function releasePhone(): void {
  void nativePort<Pick<KeepAwakePlugin, 'allowSleep'> | null>('KeepAwake', null)?.allowSleep();
  if (Capacitor.getPlatform() !== 'ios') return; // Android would also forget that the phone is to stay upright
  const camera = nativePort<Pick<CameraPreviewPlugin, 'stop'> | null>('CameraPreview', null);
  void camera?.stop().catch(() => undefined); // refuses if the camera is off
}

/** What an app does on a phone only: the back key leaves it, it stays upright, and it minds what covers its edges. */
export function takeUpPhoneHabits(): void {
  onBackKey('leaveApp', leaveAppOnFirstPage);
  mindPhoneEdges();
  void lockPortrait(inject(Platform));
}

/**
 * Leaves the app where the back key finds no page to go back to. People who are signed in, and new patients who look up
 * the code in their mail, find it again as it was: closing it would sign them out.
 */
function leaveAppOnFirstPage(): void {
  const pagesWithWayBack = [...document.querySelectorAll('.ion-page.can-go-back')];
  if (pagesWithWayBack.some((page) => page.checkVisibility())) return;
  const app = nativePort<Pick<AppPlugin, 'exitApp' | 'minimizeApp'> | null>('App', null);
  const { pathname } = location;
  const shouldStay = isBehindSignIn(pathname) || pathname === appRoutePaths.accountSetup;
  void (shouldStay ? app?.minimizeApp() : app?.exitApp());
}

/** Keeps the phone upright, where it allows that, and tells style sheets the orientation by a class. */
async function lockPortrait(platform: Platform): Promise<void> {
  const screen = nativePort<ScreenOrientationPlugin | null>('ScreenOrientation', null);
  if (!screen || !(platform.is('ios') || platform.is('android'))) return;
  try {
    await screen.lock({ orientation: 'portrait' });
    showOrientation('portrait');
    await screen.addListener('screenOrientationChange', ({ type }) => {
      showOrientation(type);
    });
  } catch {
    return;
  }
}

function showOrientation(type: string): void {
  const { classList } = document.body;
  classList.remove(...[...classList].filter((name) => name.startsWith('v-orientation-')));
  classList.add(`v-orientation-${type}`);
}
