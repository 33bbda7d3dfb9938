import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';

/** Runs `startAnew` after a sign-out on this very page: only the "timestamp" in its address changes then. */
export function whenSameAddressAsked(path: string, startAnew: () => void): void {
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof NavigationEnd && event.url.startsWith(`${path}?timestamp=`)),
      takeUntilDestroyed(),
    )
    .subscribe(startAnew);
}
