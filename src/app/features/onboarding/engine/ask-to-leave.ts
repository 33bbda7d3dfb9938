import { inject } from '@angular/core';
import type { RouterStateSnapshot } from '@angular/router';
import { Overlays } from '../../../base/feedback/overlays';
import { askToDiscard } from '../../../shared/widgets/ask-to-discard';
import { OnboardingService } from './onboarding-service';

/** Addresses from which a signed-in patient is led back to the open question. */
const waysBack = /^\/(app|login|account-setup|onboarding)\b/;

/** Asks before an opened link loses an answer. Signing out doesn't ask. */
export function askToLeave(
  _page: unknown,
  _route: unknown,
  _state: unknown,
  { url }: Pick<RouterStateSnapshot, 'url'>,
): boolean | Promise<boolean> {
  return waysBack.test(url) || !inject(OnboardingService).hasAnswer() || askToDiscard(inject(Overlays));
}
