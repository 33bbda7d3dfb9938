import { catchError, defaultIfEmpty, map, type Observable, of, take, zip } from 'rxjs';
import type { FeatureToggle } from '../../api/portal/feature-flags';

/** Counts where a document lacks a switch. */
export const defaultFeatureFlag: FeatureToggle = { clientRids: [], enableForEveryone: false };

/** Whether a feature is on for a practice. What can't be told is off. */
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
