import { catchError, defaultIfEmpty, map, type Observable, of, take, zip } from 'rxjs';
import type { FeatureToggle } from '../../api/portal/feature-flags';

/** Used where a document lacks a flag. */
export const defaultFeatureFlag: FeatureToggle = { clientRids: [], enableForEveryone: false };

export function isOnFor(clientId: number, { enableForEveryone, clientRids }: FeatureToggle): boolean {
  return enableForEveryone || (clientRids?.includes(clientId) ?? false);
}

/** Whether a feature is on for a practice; false if that can't be found out. */
export function isFeatureEnabledForClient(
  clientId$: Observable<number>,
  flag$: Observable<FeatureToggle>,
): Observable<boolean> {
  return zip(clientId$, flag$).pipe(
    take(1),
    map(([clientId, flag]) => isOnFor(clientId, flag)),
    catchError(() => of(false)),
    defaultIfEmpty(false),
  );
}
