import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, pairwise } from 'rxjs';
import { pathOf } from '../../base/helpers/route-url-helpers';

/**
 * Runs `startAnew` when the page on screen is opened once more, as by a sign-out or a link: only the query in its address
 * changes then.
 */
export function whenSameAddressAsked(path: string, startAnew: () => void): void {
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof NavigationEnd),
      pairwise(),
      filter((ends) => ends.every(({ urlAfterRedirects }) => pathOf(urlAfterRedirects) === path)),
      takeUntilDestroyed(),
    )
    .subscribe(startAnew);
}
