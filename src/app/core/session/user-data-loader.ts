import { inject, Injectable } from '@angular/core';
import { forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import { PortalV2PortalAccountApi } from '../../api/portal-v2/portal-v2-portal-account-api';
import { StorageHelper } from '../storage/storage-helper';
import { AcceptTermsOfUseService } from '../terms/accept-terms-of-use-service';
import { HomePreparation } from './home-preparation';
import { JwtHelper } from './jwt-helper';
import { PatientDetailsService } from './patient-details-service';
import { PracticeConfigService } from './practice-config-service';
import { UserContextService } from './user-context-service';

/** Fetches and stores what guards and forms need to know about the signed-in patient. */
@Injectable({ providedIn: 'root' })
export class UserDataLoader {
  private readonly storage = inject(StorageHelper);
  private readonly home = inject(HomePreparation);
  private readonly userContext = inject(UserContextService);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly portalAccounts = inject(PortalV2PortalAccountApi);
  private readonly terms = inject(AcceptTermsOfUseService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly configItems = inject(PortalConfigItemsApi);

  load(): Observable<true> {
    this.home.loadCode();
    this.home.askFlags();
    return this.userContext.requiredPatientUid$.pipe(
      switchMap((patientUid) =>
        forkJoin({
          patientUid: of(patientUid),
          token: this.storage.get(StorageHelper.tokenKey),
          demographics: this.patientDetails.get(),
          account: this.portalAccounts.v2PatientsPatientUidPortalAccountGet(patientUid),
          terms: this.terms.getAcceptTerms(),
          practice: this.practiceConfig.practiceConfigCache$(true),
        }),
      ),
      switchMap(({ patientUid, token, demographics, account, terms, practice }) =>
        forkJoin([
          this.storage.store(StorageHelper.onboardingDataKey, demographics),
          this.storage.store(StorageHelper.isEmailVerifiedKey, account.isEmailVerified),
          this.storage.store(StorageHelper.portalUserEmailKey, JwtHelper.getPortalUserEmail(token)),
          this.storage.store(StorageHelper.onboardingCompletedKey, account.isCompletedOnboarding),
          this.storage.store(StorageHelper.termsAccepted, terms.isConfirmed),
          this.configItems
            .v1PatientsPatientUidConfigItemsGeographyGet(patientUid, !practice.allowCanadianAddresses)
            .pipe(switchMap((geography) => this.storage.store(StorageHelper.geographyDataKey, geography))),
        ]),
      ),
      map(() => true),
    );
  }
}
