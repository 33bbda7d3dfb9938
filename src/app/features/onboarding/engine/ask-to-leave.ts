import { inject } from '@angular/core';
import type { RouterStateSnapshot } from '@angular/router';
import { Overlays } from '../../../base/feedback/overlays';
import { askToDiscard } from '../../../shared/widgets/ask-to-discard';
import { OnboardingService } from './onboarding-service';

/** Who is still signed in is led back from these to the open question, which stays as it was. */
const waysBack = /^\/(app|login|account-setup|onboarding)\b/;

/** Asks before a link costs an answer. Who signs out isn't asked. */
export function askToLeave(
  _page: unknown,
  _route: unknown,
  _state: unknown,
  { url }: Pick<RouterStateSnapshot, 'url'>,
): boolean | Promise<boolean> {
  return waysBack.test(url) || !inject(OnboardingService).hasAnswer() || askToDiscard(inject(Overlays));
}
