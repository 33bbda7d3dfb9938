import { createNgModule, EnvironmentInjector, inject, Injector } from '@angular/core';
import { LoadAhead } from '../../core/routes/load-ahead';

const pause = 3000;

/**
 * Loads the data controls: elements that scripts outside the app place on these sign-in pages. Starts three seconds
 * after the page opens; if loading fails, the next sign-in page tries again.
 */
export function bringDataControls(): void {
  const injector = inject(EnvironmentInjector).get(Injector);
  const loadAhead = inject(LoadAhead);
  setTimeout(() => {
    void loadAhead.rest(async () => {
      // eslint-disable-next-line import-x/no-restricted-paths -- the only place that loads them
      const { DataControlsModule } = await import('../../../data-controls/data-controls-module');
      createNgModule(DataControlsModule, injector);
    });
  }, pause);
}
