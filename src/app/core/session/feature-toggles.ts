import { catchError, defaultIfEmpty, map, type Observable, of, take, zip } from 'rxjs';
import type { FeatureToggle } from '../../api/portal/feature-flags';

/** Used where a document lacks a flag. */
export const defaultFeatureFlag: FeatureToggle = { clientRids: [], enableForEveryone: false };

/** Whether a feature is on for a practice; false if that can't be found out. */
export function isFeatureEnabledForClient(
  clientId$: Observable<number>,
  flag$: Observable<FeatureToggle>,
): Observable<boolean> {
  return zip(clientId$, flag$).pipe(
    take(1),
    map(([clientId, { enableForEveryone, clientRids }]) => enableForEveryone || clientRids.includes(clientId)),
    catchError(() => of(false)),
    defaultIfEmpty(false),
  );
}
