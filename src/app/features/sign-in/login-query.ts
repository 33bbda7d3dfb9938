import { SessionTimedOutError } from '../../base/errors/errors';
import { currentQueryParams } from '../../shared/sign-in-frame/current-query-params';

// What the addresses of the sign-in pages say in their query.

/** The key "mode": with what the patient signs in. */
export const LoginModeEnum = { Email: 'email', Password: 'password', Username: 'username' } as const;
export type LoginModeEnum = (typeof LoginModeEnum)[keyof typeof LoginModeEnum];

/** The key "error": why the patient has to sign in again. */
export const LoginQueryErrorEnum = { SessionTimeout: '1', BadPassword: '2', Forbidden: '3' } as const;
export type LoginQueryErrorEnum = (typeof LoginQueryErrorEnum)[keyof typeof LoginQueryErrorEnum];

/** Reports an error that the address names, like one that no screen catches. */
export function raiseQueryError(code: string | undefined): void {
  if (code === LoginQueryErrorEnum.SessionTimeout) reportError(new SessionTimedOutError());
}

/** The query for another sign-in page: it still leads to the page of the app that was asked for. */
export function withReturnUrl(query: Record<string, string> = {}): { queryParams: Record<string, string> } {
  const { returnUrl } = currentQueryParams();
  return { queryParams: { ...query, ...(returnUrl && { returnUrl }) } };
}
