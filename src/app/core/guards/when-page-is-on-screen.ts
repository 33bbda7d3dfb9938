import { inject } from '@angular/core';
import { Router } from '@angular/router';

/** Lets a route ask its guards again for the page on screen, but not on the way from one of its pages to another. */
export function whenPageIsOnScreen(): boolean {
  const router = inject(Router);
  return router.currentNavigation()?.finalUrl?.toString() === router.url;
}
