import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { OnboardingCommonLinkEnum } from '../engine/onboarding-step-table';
import { ProgressStepsComponent } from '../next-up/progress-steps-component';
import { EmailAddressesStepPage } from './email-addresses-step-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: OnboardingCommonLinkEnum.Details, component: EmailAddressesStepPage },
      { path: OnboardingCommonLinkEnum.NextUp, component: ProgressStepsComponent },
      { path: '', pathMatch: 'full', redirectTo: OnboardingCommonLinkEnum.NextUp },
    ]),
  ],
})
export class EmailAddressesRoutingModule {}
