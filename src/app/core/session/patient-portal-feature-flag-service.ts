import { forwardRef, inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PatientPortalFeatureFlag } from '../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../api/portal/portal-feature-flags-api';
import { FlagDocument } from './flag-document';
import { UserContextService } from './user-context-service';

/** Which features of the patient portal the practice has. */
@Injectable({ providedIn: 'root', useExisting: forwardRef(() => MobilePatientPortalFeatureFlagService) })
export abstract class PatientPortalFeatureFlagService extends FlagDocument<PatientPortalFeatureFlag> {
  private readonly api = inject(PortalFeatureFlagsApi);

  isInAppReviewEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.useInAppReview);
  }

  isUseNewInsurancePhotosSaveLogicEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.useNewInsurancePhotosSaveLogic);
  }

  isConfidentialCommsPrefRemovalEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.enableForConfidentialCommsPrefRemoval);
  }

  isSecureMessagingHeicHeifSupportEnabled(): Observable<boolean> {
    return this.isOn((flags) => flags.enableSecureMessagingHeicHeifSupport);
  }

  protected override fetch(): Observable<PatientPortalFeatureFlag> {
    return this.api.getPatientPortalFeatureFlag();
  }
}

@Injectable({ providedIn: 'root' })
export class MobilePatientPortalFeatureFlagService extends PatientPortalFeatureFlagService {
  private readonly userContext = inject(UserContextService);

  protected override getClientId(): Observable<number> {
    return this.userContext.clientId$;
  }
}
