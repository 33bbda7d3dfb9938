import { inject, Injectable } from '@angular/core';
import { map, type Observable, takeUntil, tap } from 'rxjs';
import type { AccessCodeRequest, DobCheckRequest } from '../../../api/portal-v2/account-activation';
import { PortalV2AuthApi } from '../../../api/portal-v2/portal-v2-auth-api';
import { SessionTokens } from '../../../core/session/session-tokens';
import { SignOut } from '../../../core/session/sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { JwtHelper } from '../../../core/token/jwt-helper';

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
      map(({ token }) => {
        this.tokens.store({ token });
        this.storage.write(StorageHelper.patientUidKey, JwtHelper.getPatientUid(token));
        this.code = request.code;
        return token;
      }),
    );
  }

  /** Remembers that an account was made with the code: its mailed link then leads to the sign-in. */
  markUsed(): void {
    const codes = this.storage.read(StorageHelper.usedAccessCodesKey) ?? [];
    this.storage.write(StorageHelper.usedAccessCodesKey, [this.code, ...codes].slice(0, remembered));
  }

  dobCheck(request: DobCheckRequest): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v2OauthPatientUidDobPost(patientUid, request))
      .pipe(
        takeUntil(this.signOut.begun$),
        tap((pair) => {
          this.tokens.open(pair);
          this.storage.write(StorageHelper.dobKey, request.birthDate);
          this.storage.delete(StorageHelper.onboardingDataKey);
          this.storage.write(StorageHelper.isAccountActivatedKey, false);
        }),
      );
  }
}
