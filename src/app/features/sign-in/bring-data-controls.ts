import { createNgModule, EnvironmentInjector, inject, Injector } from '@angular/core';
import { LoadAhead } from '../../core/routes/load-ahead';

const pause = 3000;

/**
 * Pages outside the app place our desktop components next to these sign-in pages. No patient waits for them: they come
 * three seconds after the page, and if they don't, the next page tries again.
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
