import type { Routes } from '@angular/router';
import { openToLimitedAccess } from '../../core/guards/page-access';

export const homeRoutes: Routes = [
  {
    path: 'pages/dashboard',
    data: openToLimitedAccess,
    loadChildren: () => import('./dashboard/dashboard-routes').then((m) => m.DashboardModule),
  },
];
