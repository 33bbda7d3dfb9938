import { inject, Injectable } from '@angular/core';
import { map, type Observable, zip } from 'rxjs';
import { PortalFeatureFlagsApi } from '../../api/portal/portal-feature-flags-api';
import { defaultFeatureFlag, isOnFor } from '../../core/session/feature-toggles';
import { UserContextService } from '../../core/session/user-context-service';

/** Whether cards may pay copays automatically. Fails if this can't be loaded: "off" would hide a card that pays. */
@Injectable({ providedIn: 'root' })
export class AutoCopayFeatureFlagService {
  private readonly api = inject(PortalFeatureFlagsApi);
  private readonly userContext = inject(UserContextService);

  isAutoCopayEnabled(): Observable<boolean> {
    return zip(this.userContext.clientId$, this.api.getPRCopayFeatureFlag()).pipe(
      map(([clientId, flags]) => isOnFor(clientId, flags?.autoCopay ?? defaultFeatureFlag)),
    );
  }
}
