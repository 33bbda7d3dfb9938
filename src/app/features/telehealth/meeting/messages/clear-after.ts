import { map, merge, type Observable, of, switchMap, timer } from 'rxjs';

/** For a notice that goes by itself: each value, and null once it has been shown for so long. A newer one has its own time. */
export function clearAfter<T>(source$: Observable<T | null>, ms: number): Observable<T | null> {
  return source$.pipe(
    switchMap((value) => (value === null ? of(null) : merge(of(value), timer(ms).pipe(map(() => null))))),
  );
}
