import { map, merge, type Observable, of, switchMap, timer } from 'rxjs';

/** Emits each value, and null after `ms` unless a newer value has come. */
export function clearAfter<T>(source$: Observable<T | null>, ms: number): Observable<T | null> {
  return source$.pipe(
    switchMap((value) => (value === null ? of(null) : merge(of(value), timer(ms).pipe(map(() => null))))),
  );
}
