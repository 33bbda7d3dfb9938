/*
 * Describes the preferred language as one ChoiceQuestion for the shared choice component; the
 * parent class loads, checks and saves the value.
 */
import { Component, computed } from '@angular/core';
import { PreferredLanguageEnum } from '../../../api/portal/demographics-enums';
import { enumOptions } from '../../../shared/record/record-options';
import { type ChoiceQuestion, ChoiceQuestionComponent } from '../choice-question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

@Component({
  selector: 'kpt-step-language',
  imports: [ChoiceQuestionComponent],
  template: `<kpt-choice-question [question]="question()" [wrongDetails]="wrongDetails()" />`,
})
export class StepLanguagePage extends PersonalDetailsStepBasePage {
  private readonly options = enumOptions(PreferredLanguageEnum, 'PreferredLanguageEnum');
  protected readonly asked = (): readonly DetailName[] => ['preferredLanguage'];
  /**
   * Has no relevance, unlike the questions for education level and marital status. The control is
   * the one in the parent's form, so the choice is saved without being copied.
   */
  protected readonly question = computed<ChoiceQuestion>(() => ({
    heading: this.translate('language', 'LANGUAGE_FLUENCY'),
    label: 'onboarding.personal-details.PREFERRED_LANGUAGE',
    options: this.options(),
    control: this.inforForm.controls.preferredLanguage,
  }));
}
