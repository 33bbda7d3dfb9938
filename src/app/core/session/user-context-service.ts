import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from './jwt-helper';

/** Who is signed in, read anew each time. */
@Injectable({ providedIn: 'root' })
export class UserContextService {
  private readonly storage = inject(StorageHelper);
  private readonly token$ = this.storage.get<string>(StorageHelper.tokenKey);

  readonly patientUid$ = this.storage.get<string>(StorageHelper.patientUidKey);
  /** The practice. */
  readonly clientId$ = this.token$.pipe(map((token) => JwtHelper.getClientId(token)));
  readonly patientRid$ = this.token$.pipe(map((token) => JwtHelper.getPatientRid(token)));
}
