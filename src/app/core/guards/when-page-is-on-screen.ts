import { inject } from '@angular/core';
import { Router } from '@angular/router';

/**
 * For `runGuardsAndResolvers`: true when the page on screen is opened again, false on the way from one of the route's
 * pages to another.
 */
export function whenPageIsOnScreen(): boolean {
  const router = inject(Router);
  return router.currentNavigation()?.finalUrl?.toString() === router.url;
}
