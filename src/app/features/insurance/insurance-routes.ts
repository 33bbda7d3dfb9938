import type { Route } from '@angular/router';
import { openToLimitedAccess } from '../../core/guards/page-access';

/** Stands beside the frame of a room, not in it: the form in that frame keeps what was typed. */
export const insurancePhotoRoute: Route = {
  path: 'insurance-photo',
  data: { ...openToLimitedAccess, preload: false }, // few photograph a card
  loadChildren: () => import('./photo/insurance-photo-routes').then((m) => m.InsurancePhotoModule),
};
