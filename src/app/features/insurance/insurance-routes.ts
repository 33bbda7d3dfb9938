import type { Route } from '@angular/router';
import { openToLimitedAccess } from '../../core/guards/page-access';

/** This route stands beside the form's, not below it, so that the form keeps what was typed. */
export const insurancePhotoRoute: Route = {
  path: 'insurance-photo',
  data: { ...openToLimitedAccess, preload: false }, // few patients photograph a card
  loadChildren: () => import('./photo/insurance-photo-routes').then((m) => m.InsurancePhotoModule),
};
