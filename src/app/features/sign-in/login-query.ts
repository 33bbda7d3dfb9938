import { SessionTimedOutError } from '../../base/errors/errors';
import { currentQueryParams } from '../../shared/sign-in-frame/current-query-params';

// What the addresses of the sign-in pages say beside their path.

/** By what somebody signs in; the key "mode". */
export const LoginModeEnum = { Email: 'email', Password: 'password', Username: 'username' } as const;
export type LoginModeEnum = (typeof LoginModeEnum)[keyof typeof LoginModeEnum];

/** Why somebody is here again; the key "error". */
export const LoginQueryErrorEnum = { SessionTimeout: '1', BadPassword: '2', Forbidden: '3' } as const;
export type LoginQueryErrorEnum = (typeof LoginQueryErrorEnum)[keyof typeof LoginQueryErrorEnum];

/** An error that happened before the page was there is shown like those that no screen catches. */
export function raiseQueryError(code: string | undefined): void {
  if (code === LoginQueryErrorEnum.SessionTimeout) reportError(new SessionTimedOutError());
}

/** For the way to another page for signing in: it still leads to the page of the app that was asked for. */
export function withReturnUrl(query: Record<string, string> = {}): { queryParams: Record<string, string> } {
  const { returnUrl } = currentQueryParams();
  return { queryParams: { ...query, ...(returnUrl && { returnUrl }) } };
}
