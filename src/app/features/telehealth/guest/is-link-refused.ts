import { isPassing, isRefusal } from '../../../base/errors/errors';

/** Whether the practice says that a guest's link doesn't hold any more. One that is too busy hasn't looked at it. */
export function isLinkRefused(failure: unknown): boolean {
  return isRefusal(failure) && !isPassing(failure);
}
