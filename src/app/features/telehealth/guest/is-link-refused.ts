import { isRefusal } from '../../../base/errors/errors';

/** Request timeout, too early, too many requests: the practice hasn't looked at the link. */
const passing: readonly unknown[] = [408, 425, 429];

/** Whether the practice says that a guest's link doesn't hold any more. */
export function isLinkRefused(failure: unknown): boolean {
  return isRefusal(failure) && !passing.includes((failure as { status?: unknown }).status);
}
