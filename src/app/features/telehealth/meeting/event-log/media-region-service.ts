import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import { isForeign } from '../../../../base/api/is-foreign';
import { deployment } from '../../../../core/config/deployment';

/** Asks the maker of the meeting service which of its regions is the nearest. */
@Injectable({ providedIn: 'root' })
export class MediaRegionService {
  private readonly http = inject(HttpClient);

  /** Null if unknown. */
  findNearestAwsRegion(): Observable<string | null> {
    return this.http
      .get<{ region?: string } | null>(deployment.nearestMediaRegionUrl, {
        context: new HttpContext().set(isForeign, true),
      })
      .pipe(
        map((answer) => answer?.region ?? null),
        catchError(() => of(null)),
      );
  }
}
