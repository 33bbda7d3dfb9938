/*
 * Sorts failures by status: a 401 goes to `handleUnauthorized`, other statuses below 500 pass
 * unchanged, and the rest become an error with a translated text. For a 401 the address decides
 * between a refusal to show, a quiet end, and a renewed token with a second try.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Injectable, Injector } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, EMPTY, type Observable, switchMap, throwError } from 'rxjs';
import { LockedError, SessionTimedOutError } from '../../base/errors/errors';
import { SessionLoader } from '../session/session-loader';

/** Requests for which 401 means wrong data, not an old token. */
const signInUrlEndings = [
  'oauth',
  'access-code-token',
  'password',
  'security-questions',
  'access-code',
  'dob',
  'reset-password-token',
  'get-token-from-password-key',
  'send-email-login-token',
  'guest-token',
];

/** For a new password 401 can mean both: a wrong old password, or an old token. */
const isPasswordChange = ({ method, url }: HttpRequest<unknown>) => method === 'PUT' && url.endsWith('/password');

/**
 * Renews an expired token and repeats the request. Gives refused sign-ins and server errors a message that can be
 * shown.
 */
@Injectable({ providedIn: 'root' })
export class UnauthorizedInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);
  private readonly session = inject(SessionLoader);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request).pipe(
      catchError((failure: unknown) => {
        if (!(failure instanceof HttpErrorResponse)) return throwError(() => failure);
        if (failure.status === 401) return this.handleUnauthorized(request, failure, next);
        if (failure.status < 500) return throwError(() => failure);
        // Injected late, because the dictionaries' own requests pass here.
        const text = this.injector.get(TranslateService).instant('error.SERVER_ERROR') as string;
        return throwError(() => new Error(text));
      }),
    );
  }

  /**
   * The second try runs outside the `catchError` of `intercept`, so another 401 can't start
   * another renewal: a request is repeated once at most. If the token can't be renewed, the stream
   * ends without a value.
   */
  private handleUnauthorized(
    request: HttpRequest<unknown>,
    failure: HttpErrorResponse,
    next: HttpHandler,
  ): Observable<HttpEvent<unknown>> {
    const isSignIn = signInUrlEndings.some((ending) => request.url.endsWith(ending));
    if (isSignIn && !isPasswordChange(request)) return throwError(() => refusalOf(failure));
    if (request.url.includes('client-logging')) return EMPTY;
    // `next.handle` is called before the renewal but subscribed to after it, so interceptors
    // further on must read the token on subscription. For a password change, the first 401 renews
    // the token; a second one, with the new token, means that the old password was wrong.
    const again$ = isSignIn ? next.handle(request).pipe(catchError(failAsRefused)) : next.handle(request);
    return this.session.use((auth) => auth.refresh()).pipe(switchMap((isRefreshed) => (isRefreshed ? again$ : EMPTY)));
  }
}

function failAsRefused(failure: unknown): Observable<never> {
  const isRefused = failure instanceof HttpErrorResponse && failure.status === 401;
  return throwError(() => (isRefused ? refusalOf(failure) : failure));
}

/**
 * Only the boolean `true` counts as locked. A missing or text body has no such field and gives a
 * `SessionTimedOutError`.
 */
function refusalOf({ error }: HttpErrorResponse): Error {
  const { locked } = (error ?? {}) as { locked?: unknown };
  return locked === true ? new LockedError() : new SessionTimedOutError();
}
