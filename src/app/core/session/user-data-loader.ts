/*
 * Runs the sign-in requests as one stream: two preparations start at once, four requests run side
 * by side for the patient's uid, and their answers are written to storage. The geography request
 * comes last, because it needs the practice's answer. Subscribers get `true` only after the last
 * write, so whoever waits for it can read all the keys synchronously.
 */
import { inject, Injectable } from '@angular/core';
import { forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import { PortalV2PortalAccountApi } from '../../api/portal-v2/portal-v2-portal-account-api';
import { StorageHelper } from '../storage/storage-helper';
import { AcceptTermsOfUseService } from '../terms/accept-terms-of-use-service';
import { JwtHelper } from '../token/jwt-helper';
import { HomePreparation } from './home-preparation';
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
    // Both calls run as soon as `load()` is called, not on subscription, and the stream doesn't
    // wait for them.
    this.home.loadCode();
    this.home.askFlags();
    return this.userContext.requiredPatientUid$.pipe(
      switchMap((patientUid) =>
        forkJoin({
          patientUid: of(patientUid),
          demographics: this.patientDetails.get(),
          account: this.portalAccounts.v2PatientsPatientUidPortalAccountGet(patientUid),
          terms: this.terms.getAcceptTerms(),
          practice: this.practiceConfig.practiceConfigCache$(true),
        }),
      ),
      switchMap(({ patientUid, demographics, account, terms, practice }) => {
        // `forkJoin` emits once all its sources have completed, so a single failed request means
        // that nothing is written. These are a patient's keys: their names come from the stored
        // token, which must be there already.
        this.storage.write(StorageHelper.onboardingDataKey, demographics);
        this.storage.write(StorageHelper.isEmailVerifiedKey, account.isEmailVerified);
        this.storage.write(StorageHelper.portalUserEmailKey, JwtHelper.getPortalUserEmail(this.userContext.token));
        this.storage.write(StorageHelper.onboardingCompletedKey, account.isCompletedOnboarding);
        this.storage.write(StorageHelper.termsAccepted, terms.isConfirmed);
        // If this request fails, the five values above stay stored but `true` is never emitted.
        return this.configItems.v1PatientsPatientUidConfigItemsGeographyGet(
          patientUid,
          !practice.allowCanadianAddresses,
        );
      }),
      map((geography) => {
        this.storage.write(StorageHelper.geographyDataKey, geography);
        return true;
      }),
    );
  }
}
