/*
 * Registers the documents page, whose code is fetched on first opening.
 */
import type { Routes } from '@angular/router';

export const resourcesRoutes: Routes = [
  { path: 'pages/resources', loadComponent: () => import('./resources-page').then((m) => m.ResourcesPage) },
];
