import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { pathOf } from '../../../base/helpers/route-url-helpers';
import { OnboardingService } from './onboarding-service';

/** Redirects every address of onboarding to the current question, also after the browser's "Back". */
export const atPosition: CanActivateFn = (_route, { url }) => {
  const { address } = inject(OnboardingService);
  if (pathOf(url) === address) return true;
  inject(NavController).setDirection('root');
  return inject(Router).parseUrl(address);
};
