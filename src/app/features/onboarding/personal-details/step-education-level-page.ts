/*
 * Describes the education level as one ChoiceQuestion, which the template hands to the shared
 * choice component together with the wrong details. Loading, checking and saving stay with the
 * parent class.
 */
import { Component, computed } from '@angular/core';
import { EducationLevelEnum } from '../../../api/portal/demographics-enums';
import { enumOptions } from '../../../shared/record/record-options';
import { type ChoiceQuestion, ChoiceQuestionComponent } from '../choice-question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

@Component({
  selector: 'kpt-step-education-level',
  imports: [ChoiceQuestionComponent],
  template: `<kpt-choice-question [question]="question()" [wrongDetails]="wrongDetails()" />`,
})
export class StepEducationLevelPage extends PersonalDetailsStepBasePage {
  private readonly options = enumOptions(EducationLevelEnum, 'EducationLevelEnum');
  protected readonly asked = (): readonly DetailName[] => ['educationLevel'];
  /**
   * The control belongs to the form model of the parent class, so a choice made in the child
   * component counts at once for "Next" and is part of what save() sends.
   */
  protected readonly question = computed<ChoiceQuestion>(() => ({
    heading: this.translate('education-level', 'HIGHEST_LEVEL_OF_EDUCATION'),
    label: 'onboarding.personal-details.EDUCATION_LEVEL',
    options: this.options(),
    control: this.inforForm.controls.educationLevel,
    relevance: {
      title: this.translate('education-level', 'IMPACT_OF_SCHOOL_ON_STRESS_LEVELS'),
      description: this.translate('education-level', 'RELEVANT_FOR_US'),
    },
  }));
}
