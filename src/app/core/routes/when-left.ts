import { NavigationEnd, type Router } from '@angular/router';
import { filter, type Observable, startWith, take } from 'rxjs';

/** Emits once, when the app shows none of these pages, whatever segments follow their addresses. */
export function whenLeft(router: Router, ...pages: readonly string[]): Observable<unknown> {
  return router.events.pipe(
    filter((event) => event instanceof NavigationEnd),
    startWith(null),
    filter(() => !pages.some((page) => router.url.startsWith(page))),
    take(1),
  );
}
