import { afterNextRender, Component, inject, output } from '@angular/core';
import { ConfigService } from '../../app/core/config/config-service';

/** Tells scripts which features are on. The element itself is empty. */
@Component({ selector: 'kpt-external-feature-flag-access', template: '' })
export class ExternalFeatureFlagAccessComponent {
  readonly loadingComplete = output<ConfigService['featureFlags']>();

  constructor() {
    const { featureFlags } = inject(ConfigService);
    // Not at once, so that a script can listen after it has placed the element.
    afterNextRender(() => {
      this.loadingComplete.emit(featureFlags);
    });
  }
}
