import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { pathOf } from '../../../base/helpers/route-url-helpers';
import { OnboardingService } from './onboarding-service';

/** Keeps the page on screen and the question that is counted the same, also when somebody uses the browser's "Back". */
export const atPosition: CanActivateFn = (_route, { url }) => {
  const { address } = inject(OnboardingService);
  if (pathOf(url) === address) return true;
  inject(NavController).setDirection('root');
  return inject(Router).parseUrl(address);
};
