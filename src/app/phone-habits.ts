import { inject } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import type { ScreenOrientationPlugin } from '@capacitor/screen-orientation';
import { Platform } from '@ionic/angular/platform';
import { isBehindSignIn } from './base/helpers/route-url-helpers';
import { onBackKey } from './base/native/back-key';
import { nativePort } from './base/native/native-port';
import { appRoutePaths } from './core/routes/app-route-paths';

/** What people expect of an app on a phone, and a browser does by itself or not at all. */
export function takeUpPhoneHabits(): void {
  onBackKey('leaveApp', leaveAppOnFirstPage);
  void lockPortrait(inject(Platform));
}

/**
 * Android leaves to the app what its back key does where there is no way back. Who is signed in finds the app again as it
 * was: closing it would sign them out. So does a new patient, whose code for the email address comes by mail.
 */
function leaveAppOnFirstPage(): void {
  const pagesWithWayBack = [...document.querySelectorAll('.ion-page.can-go-back')];
  if (pagesWithWayBack.some((page) => page.checkVisibility())) return;
  const app = nativePort<Pick<AppPlugin, 'exitApp' | 'minimizeApp'> | null>('App', null);
  const { pathname } = location;
  const isToStay = isBehindSignIn(pathname) || pathname === appRoutePaths.accountSetup;
  void (isToStay ? app?.minimizeApp() : app?.exitApp());
}

/** Phones stay upright; the page carries the orientation as a class. A phone that refuses is left as it is. */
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
