import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { map, type Observable } from 'rxjs';
import { isBehindSignIn } from '../../base/helpers/route-url-helpers';
import { SessionLoader } from '../../core/session/session-loader';

/** Pages for signing in to which others of them lead. */
const furtherPages = /^\/login\/(email-sent|expired-link|select-account)\b/;

/** Whoever turns away from a sign-in that is under way isn't signed in afterwards, and no question follows them. */
export const endSignIn: CanDeactivateFn<unknown> = (_page, _route, _state, { url }) =>
  isBehindSignIn(url) || furtherPages.test(url) || signOut();

function signOut(): Observable<boolean> {
  return inject(SessionLoader).use((auth) => auth.logOut$(false).pipe(map(() => true)));
}
