import { FailedAction } from '../errors/errors';

/**
 * Logs a failure of something the patient did, and always shows it in a toast. Not for background work, nor where the
 * page itself shows the error.
 */
export function tellFailure(failure: unknown): void {
  reportError(new FailedAction(failure));
}
