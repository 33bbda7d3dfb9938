/*
 * Offers one flag as a stream of booleans on top of the inherited flag document. The base class
 * does the work; this class supplies the request that reads the flags and the stream of client
 * ids.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ShareDocumentsFeatureFlag } from '../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../api/portal/portal-feature-flags-api';
import { FlagDocument } from '../../core/session/flag-document';
import { UserContextService } from '../../core/session/user-context-service';

/** Whether the practice shares documents of the patient's chart. */
@Injectable({ providedIn: 'root' })
export class ShareDocumentsFeatureFlagService extends FlagDocument<ShareDocumentsFeatureFlag> {
  private readonly api = inject(PortalFeatureFlagsApi);
  private readonly userContext = inject(UserContextService);

  useSharePatientChartDocuments(): Observable<boolean> {
    // Only selects the flag; reading the document is left to `isOn`.
    return this.isOn((flags) => flags.useSharePatientChartDocuments);
  }

  protected override fetch(): Observable<ShareDocumentsFeatureFlag> {
    return this.api.getShareDocumentsFeatureFlag();
  }

  /**
   * Given as a stream, so the base class isn't tied to one id read at the start.
   */
  protected override getClientId(): Observable<number> {
    return this.userContext.clientId$;
  }
}
