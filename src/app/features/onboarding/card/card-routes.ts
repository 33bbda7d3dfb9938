import type { Routes } from '@angular/router';
import { ProgressStepsComponent } from '../next-up/progress-steps-component';
import { CreditCardDetailsPage } from './credit-card-details-page';

export const ROUTES: Routes = [
  { path: 'card-details', component: CreditCardDetailsPage },
  { path: 'next-up', component: ProgressStepsComponent },
  { path: '', pathMatch: 'full', redirectTo: 'next-up' },
];
