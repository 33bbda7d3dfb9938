import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { map, type Observable } from 'rxjs';
import { SessionLoader } from '../../core/session/session-loader';

/** Where signing in leads by itself. */
const waysOn = /^\/(app|onboarding|login\/(email-sent|expired-link|select-account))\b/;

/** Whoever turns away from a sign-in that is under way isn't signed in afterwards, and no question follows them. */
export const endSignIn: CanDeactivateFn<unknown> = (_page, _route, _state, { url }) => waysOn.test(url) || signOut();

function signOut(): Observable<boolean> {
  return inject(SessionLoader).use((auth) => auth.logOut$(false).pipe(map(() => true)));
}
