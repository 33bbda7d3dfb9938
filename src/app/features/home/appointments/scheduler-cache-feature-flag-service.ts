/*
 * Fetches one feature flag from the portal API and answers as a stream whether it is on. The base
 * class gets the request through `fetch` and the client id through `getClientId`, and
 * `isSchedulerCacheEnabled` picks the flag out of the document with the inherited `isOn`.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, of } from 'rxjs';
import type { SchedulerCacheFeatureFlag } from '../../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../../api/portal/portal-feature-flags-api';
import { defaultFeatureFlag } from '../../../core/session/feature-toggles';
import { FlagDocument } from '../../../core/session/flag-document';
import { UserContextService } from '../../../core/session/user-context-service';

/** Whether the practice's appointments come from the scheduler cache. After a failure they don't until the next start. */
@Injectable({ providedIn: 'root' })
export class SchedulerCacheFeatureFlagService extends FlagDocument<SchedulerCacheFeatureFlag> {
  private readonly api = inject(PortalFeatureFlagsApi);
  private readonly userContext = inject(UserContextService);

  isSchedulerCacheEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.useSchedulerCache);
  }

  protected override fetch(): Observable<SchedulerCacheFeatureFlag> {
    // A failed request becomes an ordinary answer that holds the default, so the base class
    // receives a value from here and no error.
    return this.api
      .getSchedulerCacheFeatureFlag()
      .pipe(catchError(() => of({ useSchedulerCache: defaultFeatureFlag })));
  }

  protected override getClientId(): Observable<number> {
    return this.userContext.clientId$;
  }
}
