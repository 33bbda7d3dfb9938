import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { PortalUsersApi } from '../../../api/portal/portal-users-api';
import type { ChangePasswordRequest } from '../../../api/portal/user-password';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { StorageHelper } from '../../../core/storage/storage-helper';

@Injectable({ providedIn: 'root' })
export class ChangePasswordService {
  private readonly users = inject(PortalUsersApi);
  private readonly storage = inject(StorageHelper);

  submitChangePassword(passwords: ChangePasswordRequest): Observable<unknown> {
    return this.storage
      .get(StorageHelper.tokenKey)
      .pipe(switchMap((token) => this.users.v1UsersUserIdPasswordPut(JwtHelper.getUserId(token), passwords)));
  }
}
