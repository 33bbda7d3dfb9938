import type { Routes } from '@angular/router';
import { openToLimitedAccess } from '../../core/guards/page-access';

export const billingRoutes: Routes = [
  {
    path: 'pages/billing',
    data: openToLimitedAccess,
    loadComponent: () => import('./billing-component').then((m) => m.BillingComponent),
  },
  {
    path: 'pages/payment',
    data: { ...openToLimitedAccess, preload: 'last' },
    loadComponent: () => import('./payment/payment-page').then((m) => m.PaymentPage),
  },
];
