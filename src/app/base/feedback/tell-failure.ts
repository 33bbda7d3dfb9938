import { FailedAction } from '../errors/errors';

/**
 * For what a person did and failed: logs it and says so in a toast, whatever it was.
 * What nobody asked for, or what a page says in its own words, doesn't come here.
 */
export function tellFailure(failure: unknown): void {
  reportError(new FailedAction(failure));
}
