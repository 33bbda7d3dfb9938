import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProgressStepsComponent } from './progress-steps-component';

/** The end of the questions. */
@NgModule({
  imports: [
    RouterModule.forChild([
      { path: 'all-done', component: ProgressStepsComponent },
      { path: '', pathMatch: 'full', redirectTo: 'all-done' },
    ]),
  ],
})
export class ThankYouModule {}
