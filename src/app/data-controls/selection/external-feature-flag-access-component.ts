import { afterNextRender, Component, inject, output } from '@angular/core';
import { ConfigService } from '../../core/config/config-service';

/** Tells a page outside the app which features are on. It shows nothing. */
@Component({ selector: 'kpt-external-feature-flag-access', template: '' })
export class ExternalFeatureFlagAccessComponent {
  readonly loadingComplete = output<ConfigService['featureFlags']>();

  constructor() {
    const { featureFlags } = inject(ConfigService);
    // A page that has just placed the element can still listen.
    afterNextRender(() => {
      this.loadingComplete.emit(featureFlags);
    });
  }
}
