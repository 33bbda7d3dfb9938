import './polyfills'; // before all that may use them
import { platformBrowser } from '@angular/platform-browser';
import { AppModule } from './app/app-module';

// Only a phone needs Capacitor's code. Its native bridge sets `window.Capacitor` before any script runs.
const bridge: Promise<unknown> = 'Capacitor' in window ? import('@capacitor/core') : Promise.resolve();

bridge
  .then(() => platformBrowser().bootstrapModule(AppModule))
  .catch((error: unknown) => {
    console.error(error);
  });
