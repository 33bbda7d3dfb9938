import { createNgModule, EnvironmentInjector, inject, Injector } from '@angular/core';
import { LoadAhead } from '../../core/routes/load-ahead';

const pause = 3000;

/**
 * Loads the desktop components that pages outside the app place beside these sign-in pages. They come three seconds
 * after the page; if they fail to, the next page tries again.
 */
export function bringDataControls(): void {
  const injector = inject(EnvironmentInjector).get(Injector);
  const loadAhead = inject(LoadAhead);
  setTimeout(() => {
    void loadAhead.rest(async () => {
      // eslint-disable-next-line import-x/no-restricted-paths -- the one door to that room
      const { DataControlsModule } = await import('../../data-controls/data-controls-module');
      createNgModule(DataControlsModule, injector);
    });
  }, pause);
}
