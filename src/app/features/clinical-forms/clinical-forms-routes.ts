/*
 * Registers the clinical forms page, whose code is loaded lazily.
 */
import type { Routes } from '@angular/router';

export const clinicalFormsRoutes: Routes = [
  {
    path: 'pages/clinical-forms',
    loadComponent: () => import('./clinical-forms-component').then((m) => m.ClinicalFormsComponent),
  },
];
