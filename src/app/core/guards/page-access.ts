import type { Route } from '@angular/router';

/**
 * Put as `data` on a route, opens its page to people with limited access, who only pay for or accompany a patient.
 * Pages without it are closed to them.
 */
export const openToLimitedAccess = { isOpenToLimitedAccess: true } as const;

/** Reads the route's own data: that of a snapshot includes the routes above it. */
export function isOpenToLimitedAccess(route: Route | null | undefined): boolean {
  return route?.data?.['isOpenToLimitedAccess'] === true;
}
