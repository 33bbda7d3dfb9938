import { inject, Injectable } from '@angular/core';
import { forkJoin, map, type Observable, switchMap } from 'rxjs';
import type { AccessCodeRequest, DobCheckRequest } from '../../../api/portal-v2/account-activation';
import { PortalV2AuthApi } from '../../../api/portal-v2/portal-v2-auth-api';
import { AuthService } from '../../../core/session/auth-service';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { StorageHelper } from '../../../core/storage/storage-helper';

/** Finds out who wants an account: first by the practice's code, then by the date of birth. */
@Injectable()
export class AccessCodeService {
  private readonly api = inject(PortalV2AuthApi);
  private readonly auth = inject(AuthService);
  private readonly storage = inject(StorageHelper);

  /** Answers with the token, which is good for the second check only. */
  verifyCode(request: AccessCodeRequest): Observable<string> {
    return this.api.v2OauthAccessCodePost(request).pipe(
      switchMap(({ token }) => {
        const storePatient = this.storage.store(StorageHelper.patientUidKey, JwtHelper.getPatientUid(token));
        return forkJoin([
          this.storage.store(StorageHelper.tokenKey, token).pipe(switchMap(() => storePatient)),
          this.storage.store(StorageHelper.personaKey, JwtHelper.getUserPersonaFromType(token)),
        ]).pipe(map(() => token));
      }),
    );
  }

  dobCheck(request: DobCheckRequest): Observable<unknown> {
    const patientUid$ = this.storage.get(StorageHelper.patientUidKey) as Observable<string>; // the client refuses null
    return patientUid$.pipe(
      switchMap((patientUid) => this.api.v2OauthPatientUidDobPost(patientUid, request)),
      switchMap((pair) =>
        this.auth.storeTokenPair(pair, [
          this.storage.store(StorageHelper.dobKey, request.birthDate),
          this.storage.store(StorageHelper.onboardingStepKey, 0),
          this.storage.remove(StorageHelper.onboardingDataKey),
          this.storage.store(StorageHelper.isAccountActivatedKey, false),
        ]),
      ),
    );
  }
}
