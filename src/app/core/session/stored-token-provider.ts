import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import type { AccessTokenProvider } from './access-token-provider';

/** Gives the access token stored at the time of the call. */
@Injectable({ providedIn: 'root' })
export class StoredTokenProvider implements AccessTokenProvider {
  private readonly storage = inject(StorageHelper);

  get(): Observable<string | null> {
    return this.storage.get(StorageHelper.tokenKey);
  }

  clearCache(): void {
    // Nothing is cached.
  }
}
