import { inject } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import type { ScreenOrientationPlugin } from '@capacitor/screen-orientation';
import { Platform } from '@ionic/angular/platform';
import { isBehindSignIn } from './base/helpers/route-url-helpers';
import { onBackKey } from './base/native/back-key';
import { nativePort } from './base/native/native-port';
import { appRoutePaths } from './core/routes/app-route-paths';

/** What an app does on a phone only: the back key leaves it, and it stays upright. */
export function takeUpPhoneHabits(): void {
  onBackKey('leaveApp', leaveAppOnFirstPage);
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
  const isToStay = isBehindSignIn(pathname) || pathname === appRoutePaths.accountSetup;
  void (isToStay ? app?.minimizeApp() : app?.exitApp());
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
