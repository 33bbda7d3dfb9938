import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TellsAtOnce } from '../../../shared/widgets/field-component';
import { ContactInformationLinkEnum, OnboardingCommonLinkEnum } from '../engine/onboarding-step-table';
import { ProgressStepsComponent } from '../next-up/progress-steps-component';
import { AddressStepPage } from './address-step-page';
import { EmergencyContactStepPage } from './emergency-contact-step-page';
import { PhoneNumberStepPage } from './phone-number-step-page';
import { PreferredMethodStepPage } from './preferred-method-step-page';

@NgModule({
  providers: [{ provide: TellsAtOnce, useValue: true }],
  imports: [
    RouterModule.forChild([
      { path: OnboardingCommonLinkEnum.NextUp, component: ProgressStepsComponent },
      { path: ContactInformationLinkEnum.Address, component: AddressStepPage },
      { path: ContactInformationLinkEnum.PhoneNumber, component: PhoneNumberStepPage },
      { path: ContactInformationLinkEnum.PreferredMethod, component: PreferredMethodStepPage },
      { path: ContactInformationLinkEnum.EmergencyContact, component: EmergencyContactStepPage },
      { path: '', pathMatch: 'full', redirectTo: OnboardingCommonLinkEnum.NextUp },
    ]),
  ],
})
export class ContactInformationRoutingModule {}
