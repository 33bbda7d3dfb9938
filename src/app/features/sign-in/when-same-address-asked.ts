import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';

/** Signing out on a sign-in page asks for the same page with a new "timestamp": the page stays, and has to start anew. */
export function whenSameAddressAsked(path: string, startAnew: () => void): void {
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof NavigationEnd && event.url.startsWith(`${path}?timestamp=`)),
      takeUntilDestroyed(),
    )
    .subscribe(startAnew);
}
