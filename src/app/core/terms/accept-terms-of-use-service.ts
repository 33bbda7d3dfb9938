import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { PortalTermsOfUsesApi } from '../../api/portal/portal-terms-of-uses-api';
import type { TermsOfUseDto } from '../../api/portal/terms-of-use';
import { StorageHelper } from '../storage/storage-helper';

/** The practice's terms of use, and whether the signed-in person has accepted them. */
@Injectable({ providedIn: 'root' })
export class AcceptTermsOfUseService {
  private readonly api = inject(PortalTermsOfUsesApi);
  // Without it the client refuses the call.
  private readonly userId$ = inject(StorageHelper).get<number>(StorageHelper.UserRidKey) as Observable<number>;

  getAcceptTerms(): Observable<TermsOfUseDto> {
    return this.userId$.pipe(switchMap((userId) => this.api.v1UsersUserIdTermsOfUsesGet(userId)));
  }

  acceptTermsOfUse(termsOfUseUid: string): Observable<unknown> {
    return this.userId$.pipe(switchMap((userId) => this.api.v1UsersUserIdTermsOfUsesPost(userId, { termsOfUseUid })));
  }
}
