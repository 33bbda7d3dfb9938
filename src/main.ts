import './polyfills'; // before all that may use them
import type { StaticProvider } from '@angular/core';
import { platformBrowser } from '@angular/platform-browser';
import { AppModule } from './app/app-module';
import { forgetEarlierValues, PhoneStore, WebStore } from './app/core/storage/keyed-store';

/**
 * Loads what only a phone needs: Capacitor's code, and the values in its database, so that nothing waits for them inside
 * the app. The phone's native bridge sets `window.Capacitor` before any script runs.
 */
async function openPhone(): Promise<StaticProvider[]> {
  if (!('Capacitor' in window)) return [];
  await import('@capacitor/core');
  const { openPhoneStore } = await import('./app/core/storage/open-phone-store');
  try {
    return [{ provide: PhoneStore, useValue: await openPhoneStore() }];
  } catch (failure) {
    console.error(failure);
    forgetEarlierValues();
    // Keeps all values where they survive when the system closes the app: a patient in a visit is asked back in.
    const store = Object.assign(new WebStore(() => localStorage), { loadPictures: () => Promise.resolve() });
    return [{ provide: PhoneStore, useValue: store }];
  }
}

openPhone()
  .then((providers) => platformBrowser(providers).bootstrapModule(AppModule))
  .catch((error: unknown) => {
    console.error(error);
  });
