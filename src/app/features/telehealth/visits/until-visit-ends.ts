import type { Store } from '@ngrx/store';
import { filter, type MonoTypeOperatorFunction, takeUntil } from 'rxjs';
import { statusMeanings } from './telehealth-session-status';
import { TelehealthSelectors, type TelehealthStoreState } from './telehealth-store';

/** Ends a stream with the visit: an answer that comes later must not bring the visit back. */
export function untilVisitEnds<T>(store: Store<TelehealthStoreState>): MonoTypeOperatorFunction<T> {
  const end$ = store.select(TelehealthSelectors.status).pipe(filter((status) => statusMeanings[status].endsVisit));
  return takeUntil(end$);
}
