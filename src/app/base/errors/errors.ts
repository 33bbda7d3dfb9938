import { HttpErrorResponse } from '@angular/common/http';
import { TimeoutError } from 'rxjs';

/** An error with a title. It is always shown to the patient. */
export class TitledError extends Error {
  constructor(
    readonly title: string,
    message: string,
  ) {
    super(message);
  }
}

/** Tells what the patient was doing when `cause` happened. */
export class ExplainedError extends Error {
  constructor(
    /** Ends in ": ", because the cause follows. */
    readonly what: string,
    cause: unknown,
  ) {
    const { message } = (cause ?? {}) as { message?: unknown };
    super(what + String(message ?? cause), { cause });
  }
}

export class LockedError extends Error {
  constructor() {
    super('Locked');
  }
}

export class SessionTimedOutError extends Error {
  constructor() {
    super('Session has timed out');
  }
}

export class NoConnectionError extends Error {
  constructor() {
    super('No connection found');
  }
}

export class ContactPracticeError extends Error {
  constructor() {
    super('Oops, something went wrong, please contact your practice to support.');
  }
}

/**
 * The script of a worker can't be loaded. The worker's `error` event then has no message; it has one for errors inside
 * the script.
 */
export class MissingWorkerError extends Error {
  constructor() {
    super('Failed to load a worker’s script');
  }
}

/** The access token is needed, but nobody is signed in. */
export class MissingTokenError extends Error {
  constructor() {
    super('No access token');
  }
}

/** A client refuses to send a request that lacks a required value. */
export class IncompleteRequestError extends Error {}

/** A failure of something the patient did, which is therefore always shown. */
export class FailedAction extends Error {
  constructor(readonly failure: unknown) {
    super('Something that a person did has failed', { cause: failure });
  }
}

/** A refused request, with the server's answer. */
abstract class RequestError extends Error {
  readonly status: number | undefined;
  readonly error: unknown;

  constructor(message: string, failure: unknown) {
    super(message);
    const { status, error } = (failure ?? {}) as { status?: number; error?: unknown };
    this.status = status;
    this.error = error;
  }
}

export class NotFoundError extends RequestError {
  constructor(failure?: unknown) {
    super('Not found', failure);
  }
}

export class ForbiddenError extends RequestError {
  constructor(failure?: unknown) {
    super('Forbidden', failure);
  }
}

/** Its message is the reason that the server gave. */
export class BadRequestError extends RequestError {
  /** Empty if the server gave no reason. */
  readonly reason: string;

  constructor(failure?: unknown) {
    const reason = reasonOf(failure);
    super(reason || 'Bad request', failure);
    this.reason = reason;
  }

  static isBadRequestError(value: unknown): value is BadRequestError {
    return value instanceof BadRequestError;
  }
}

/** Whether a service has refused a request. */
export function isRefusal(failure: unknown): boolean {
  if ([RequestError, LockedError, SessionTimedOutError].some((refusal) => failure instanceof refusal)) return true;
  const { status } = (failure ?? {}) as { status?: unknown };
  return typeof status === 'number' && status >= 400 && status < 500;
}

/** Request timeout, too early, too many requests. */
const busyStatuses: readonly unknown[] = [408, 425, 429];

/** Whether the same request may succeed a little later. */
export function isPassing(failure: unknown): boolean {
  const isFinal = isRefusal(failure) || failure instanceof IncompleteRequestError;
  return !isFinal || busyStatuses.includes((failure as { status?: unknown }).status);
}

/** Whether no answer came: the service may have done what was asked for. */
export function isUnanswered(failure: unknown): boolean {
  const isRequest = failure instanceof HttpErrorResponse;
  return failure instanceof TimeoutError || failure instanceof NoConnectionError || (isRequest && failure.status === 0);
}

/** The reason that a service gave for its refusal. */
export function reasonOf(failure: unknown): string {
  const body = (failure as { error?: unknown } | null | undefined)?.error;
  // an HTML page comes from a proxy, not from the service
  if (typeof body === 'string') return /^\s*</.test(body) ? '' : body;
  const { errors, errorMessage } = (body ?? {}) as { errors?: unknown; errorMessage?: unknown };
  const first: unknown = Array.isArray(errors)
    ? (errors[0] as { errorMessage?: unknown } | undefined)?.errorMessage
    : undefined;
  return [first, errorMessage].find((text): text is string => typeof text === 'string' && text !== '') ?? '';
}
