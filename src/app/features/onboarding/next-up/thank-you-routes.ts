/*
 * Routes the last step: its bare address redirects to all-done, which shows the thank you.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProgressStepsComponent } from './progress-steps-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: 'all-done', component: ProgressStepsComponent },
      { path: '', pathMatch: 'full', redirectTo: 'all-done' },
    ]),
  ],
})
export class ThankYouModule {}
