/*
 * Routes the insurance step: its bare address redirects to the introduction, and details opens the
 * form with the insurances.
 */
import type { Routes } from '@angular/router';
import { ProgressStepsComponent } from '../next-up/progress-steps-component';
import { InsuranceStepPage } from './insurance-step-page';

export const ROUTES: Routes = [
  { path: 'details', component: InsuranceStepPage },
  { path: 'next-up', component: ProgressStepsComponent },
  { path: '', pathMatch: 'full', redirectTo: 'next-up' },
];
