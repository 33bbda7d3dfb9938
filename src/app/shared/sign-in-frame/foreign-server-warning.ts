import { inject, type Type } from '@angular/core';
import { AppSettingsService } from '../../core/config/app-settings-service';
import type { ForeignServerComponent } from './foreign-server-component';

/** For `kptLater` on each signed-out page: loads the warning of a foreign server only if this device uses one. */
export function foreignServerWarning(): () => Promise<Type<ForeignServerComponent> | undefined> {
  const settings = inject(AppSettingsService);
  return async () => {
    if (!settings.getForeignHost()) return undefined;
    return (await import('./foreign-server-component')).ForeignServerComponent;
  };
}
