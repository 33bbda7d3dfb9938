import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap, takeUntil, tap } from 'rxjs';
import type { AccessCodeRequest, DobCheckRequest } from '../../../api/portal-v2/account-activation';
import { PortalV2AuthApi } from '../../../api/portal-v2/portal-v2-auth-api';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';

/** How many used codes the device remembers: enough for a family. */
const remembered = 10;

/** Finds out who wants an account: first by the practice's code, then by the date of birth. */
@Injectable()
export class AccessCodeService {
  private readonly api = inject(PortalV2AuthApi);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  /** The code that was accepted last. */
  private code = '';

  /** Emits a token that is only valid for the second check. */
  verifyCode(request: AccessCodeRequest): Observable<string> {
    return this.api.v2OauthAccessCodePost(request).pipe(
      takeUntil(this.signOut.begun$),
      switchMap(({ token }) =>
        this.tokens.store({ token }).pipe(
          switchMap(() => this.storage.store(StorageHelper.patientUidKey, JwtHelper.getPatientUid(token))),
          map(() => token),
        ),
      ),
      tap(() => {
        this.code = request.code;
      }),
    );
  }

  /** Remembers that an account was made with the code: its mailed link then leads to the sign-in. */
  markUsed(): Observable<unknown> {
    return this.storage
      .get(StorageHelper.usedAccessCodesKey)
      .pipe(
        switchMap((codes) =>
          this.storage.store(StorageHelper.usedAccessCodesKey, [this.code, ...(codes ?? [])].slice(0, remembered)),
        ),
      );
  }

  dobCheck(request: DobCheckRequest): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v2OauthPatientUidDobPost(patientUid, request))
      .pipe(
        takeUntil(this.signOut.begun$),
        switchMap((pair) =>
          this.tokens.open(pair, [
            this.storage.store(StorageHelper.dobKey, request.birthDate),
            this.storage.remove(StorageHelper.onboardingDataKey),
            this.storage.store(StorageHelper.isAccountActivatedKey, false),
          ]),
        ),
      );
  }
}
