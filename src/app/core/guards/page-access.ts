import type { Route } from '@angular/router';

/**
 * Stands as `data` on the route of a page that people with limited access may open, too: those who only pay or
 * accompany a patient. They are kept out of every page whose own route doesn't say so, and so a new page is never
 * open to them by mistake.
 */
export const openToLimitedAccess = { isOpenToLimitedAccess: true } as const;

/** Asks the route itself: what a snapshot calls its data holds that of all routes above it, too. */
export function isOpenToLimitedAccess(route: Route | null | undefined): boolean {
  return route?.data?.['isOpenToLimitedAccess'] === true;
}
