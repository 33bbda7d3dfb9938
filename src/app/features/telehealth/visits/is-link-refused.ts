import { isPassing, isRefusal } from '../../../base/errors/errors';

/** Whether the practice says that a guest's link is no longer valid. False if the practice was too busy to check. */
export function isLinkRefused(failure: unknown): boolean {
  return isRefusal(failure) && !isPassing(failure);
}
