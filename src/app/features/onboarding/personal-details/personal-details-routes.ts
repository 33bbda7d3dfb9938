/*
 * Ties each link of the personal details to the page that asks for it, as child routes below the
 * place where this module is loaded. The paths come from PersonalDetailsLinkEnum, so a link that
 * is built from the same enum keeps leading to its page if a value changes. A URL that names no
 * step ends at the TellUs link.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TellsAtOnce } from '../../../shared/widgets/field-component';
import { PersonalDetailsLinkEnum } from '../engine/onboarding-step-table';
import { ProgressStepsComponent } from '../next-up/progress-steps-component';
import { GenderIdentityStepPage } from './gender-identity-step-page';
import { StepBirthdayPage } from './step-birthday-page';
import { StepEducationLevelPage } from './step-education-level-page';
import { StepEthnicityPage } from './step-ethnicity-page';
import { StepIsThisYouPage } from './step-is-this-you-page';
import { StepLanguagePage } from './step-language-page';
import { StepMaritalStatusPage } from './step-marital-status-page';
import { StepSocialSecurityNumberPage } from './step-social-security-number-page';

/**
 * TellsAtOnce is provided here once, so what these routes create can inject true without a
 * provider of its own. The redirect needs pathMatch 'full': an empty path is a prefix of every
 * URL.
 */
@NgModule({
  providers: [{ provide: TellsAtOnce, useValue: true }],
  imports: [
    RouterModule.forChild([
      { path: PersonalDetailsLinkEnum.TellUs, component: ProgressStepsComponent },
      { path: PersonalDetailsLinkEnum.Birthday, component: StepBirthdayPage },
      { path: PersonalDetailsLinkEnum.IsThisYou, component: StepIsThisYouPage },
      { path: PersonalDetailsLinkEnum.GenderIdentity, component: GenderIdentityStepPage },
      { path: PersonalDetailsLinkEnum.SSN, component: StepSocialSecurityNumberPage },
      { path: PersonalDetailsLinkEnum.MaritalStatus, component: StepMaritalStatusPage },
      { path: PersonalDetailsLinkEnum.Ethnicity, component: StepEthnicityPage },
      { path: PersonalDetailsLinkEnum.PreferredLanguage, component: StepLanguagePage },
      { path: PersonalDetailsLinkEnum.EducationLevel, component: StepEducationLevelPage },
      { path: '', pathMatch: 'full', redirectTo: PersonalDetailsLinkEnum.TellUs },
    ]),
  ],
})
export class PersonalDetailsRoutingModule {}
