import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import { isForeign } from '../../base/api/is-foreign';
import { deployment } from '../config/deployment';

interface Lookup {
  results?: { version?: string }[];
}

/** Asks Apple's App Store for the latest version of the app. */
@Injectable({ providedIn: 'root' })
export class AppStoreService {
  private readonly http = inject(HttpClient);

  /** Null if the store doesn't tell. */
  getVersion(): Observable<string | null> {
    return this.http
      .get<Lookup | null>(`${deployment.appStoreBase}/lookup`, {
        params: { bundleId: deployment.iosBundleId },
        context: new HttpContext().set(isForeign, true),
      })
      .pipe(
        map((answer) => answer?.results?.[0]?.version ?? null),
        catchError(() => of(null)),
      );
  }
}
