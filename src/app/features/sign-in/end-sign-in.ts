import { inject } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { map, type Observable } from 'rxjs';
import { isBehindSignIn } from '../../base/helpers/route-url-helpers';
import { SessionLoader } from '../../core/session/session-loader';

/** Sign-in pages to which other sign-in pages lead. */
const furtherPages = /^\/login\/(email-sent|expired-link|select-account)\b/;

/** Signs out a patient who leaves in the middle of a sign-in. */
export const endSignIn: CanDeactivateFn<unknown> = (_page, _route, _state, { url }) =>
  isBehindSignIn(url) || furtherPages.test(url) || signOut();

function signOut(): Observable<boolean> {
  return inject(SessionLoader).use((auth) => auth.logOut$(false).pipe(map(() => true)));
}
