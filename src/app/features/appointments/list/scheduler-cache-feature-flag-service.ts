/*
 * Gives `FlagDocument` its way to load this flag and the stream of client ids, and reads the one
 * field that callers need as a boolean.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, of } from 'rxjs';
import type { SchedulerCacheFeatureFlag } from '../../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../../api/portal/portal-feature-flags-api';
import { defaultFeatureFlag } from '../../../core/session/feature-toggles';
import { FlagDocument } from '../../../core/session/flag-document';
import { UserContextService } from '../../../core/session/user-context-service';

/** Whether appointments come from the scheduler cache. False until the next start if the flag can't be loaded. */
@Injectable({ providedIn: 'root' })
export class SchedulerCacheFeatureFlagService extends FlagDocument<SchedulerCacheFeatureFlag> {
  private readonly api = inject(PortalFeatureFlagsApi);
  private readonly userContext = inject(UserContextService);

  isSchedulerCacheEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.useSchedulerCache);
  }

  /**
   * A failed request becomes an ordinary answer with the default value. Without this the error
   * would go on to whoever subscribes, and appointments would depend on a flag that only chooses
   * their source.
   */
  protected override fetch(): Observable<SchedulerCacheFeatureFlag> {
    return this.api
      .getSchedulerCacheFeatureFlag()
      .pipe(catchError(() => of({ useSchedulerCache: defaultFeatureFlag })));
  }

  protected override getClientId(): Observable<number> {
    return this.userContext.clientId$;
  }
}
