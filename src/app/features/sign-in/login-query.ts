// The query parameters of the sign-in pages.
import { SessionTimedOutError } from '../../base/errors/errors';
import { currentQueryParams } from '../../shared/sign-in-frame/current-query-params';

/** The values of "mode": what the patient signs in with. */
export const LoginModeEnum = { Email: 'email', Password: 'password', Username: 'username' } as const;
export type LoginModeEnum = (typeof LoginModeEnum)[keyof typeof LoginModeEnum];

/** The values of "error": why the patient has to sign in again. */
export const LoginQueryErrorEnum = { SessionTimeout: '1', BadPassword: '2', Forbidden: '3' } as const;
export type LoginQueryErrorEnum = (typeof LoginQueryErrorEnum)[keyof typeof LoginQueryErrorEnum];

/** Passes a session timeout that the address names to the app's error handler, which tells the patient. */
export function raiseQueryError(code: string | undefined): void {
  if (code === LoginQueryErrorEnum.SessionTimeout) reportError(new SessionTimedOutError());
}

/** The query for another sign-in page: it still leads to the page of the app that was asked for. */
export function withReturnUrl(query: Record<string, string> = {}): { queryParams: Record<string, string> } {
  const { returnUrl } = currentQueryParams();
  return { queryParams: { ...query, ...(returnUrl && { returnUrl }) } };
}
