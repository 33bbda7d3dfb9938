import { inject, Injectable } from '@angular/core';
import { type Observable } from 'rxjs';
import { PortalTermsOfUsesApi } from '../../api/portal/portal-terms-of-uses-api';
import type { TermsOfUseDto } from '../../api/portal/terms-of-use';
import { UserContextService } from '../session/user-context-service';

/** The practice's terms of use, and whether the signed-in person has accepted them. */
@Injectable({ providedIn: 'root' })
export class AcceptTermsOfUseService {
  private readonly api = inject(PortalTermsOfUsesApi);
  private readonly userContext = inject(UserContextService);

  getAcceptTerms(): Observable<TermsOfUseDto> {
    return this.userContext.forUser((userId) => this.api.v1UsersUserIdTermsOfUsesGet(userId));
  }

  acceptTermsOfUse(termsOfUseUid: string): Observable<unknown> {
    return this.userContext.forUser((userId) => this.api.v1UsersUserIdTermsOfUsesPost(userId, { termsOfUseUid }));
  }
}
