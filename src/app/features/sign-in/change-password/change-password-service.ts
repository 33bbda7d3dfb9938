import { inject, Injectable } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { PortalUsersApi } from '../../../api/portal/portal-users-api';
import type { ChangePasswordRequest } from '../../../api/portal/user-password';
import { UserContextService } from '../../../core/session/user-context-service';
import { JwtHelper } from '../../../core/token/jwt-helper';

@Injectable({ providedIn: 'root' })
export class ChangePasswordService {
  private readonly users = inject(PortalUsersApi);
  private readonly userContext = inject(UserContextService);

  submitChangePassword(passwords: ChangePasswordRequest): Observable<unknown> {
    return defer(() => this.users.v1UsersUserIdPasswordPut(JwtHelper.getUserId(this.userContext.token), passwords));
  }
}
