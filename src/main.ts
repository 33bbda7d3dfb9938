import { platformBrowser } from '@angular/platform-browser';
import { AppModule } from './app/app-module';

// On the phone the bridge stands in the window before any script; only there are its plugins needed.
const bridge: Promise<unknown> = 'Capacitor' in window ? import('@capacitor/core') : Promise.resolve();

bridge
  .then(() => platformBrowser().bootstrapModule(AppModule))
  .catch((error: unknown) => {
    console.error(error);
  });
