/*
 * Describes the marital status as one ChoiceQuestion, with a reason for asking, and leaves
 * loading, checking and saving to the parent class. Its texts come from two sources: most depend
 * on the signed-in persona, one doesn't.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { MaritalStatusEnum } from '../../../api/portal/demographics-enums';
import { enumOptions } from '../../../shared/record/record-options';
import { type ChoiceQuestion, ChoiceQuestionComponent } from '../choice-question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

@Component({
  selector: 'kpt-step-marital-status',
  imports: [ChoiceQuestionComponent],
  template: `<kpt-choice-question [question]="question()" [wrongDetails]="wrongDetails()" />`,
})
export class StepMaritalStatusPage extends PersonalDetailsStepBasePage {
  private readonly texts = inject(TranslateService);
  private readonly options = enumOptions(MaritalStatusEnum, 'MaritalStatusEnum');
  protected readonly asked = (): readonly DetailName[] => ['maritalStatus'];
  /**
   * The title of the relevance is looked up by its full key, so it reads the same for every
   * persona. If the dictionary lacks that key, instant() returns the key itself.
   */
  protected readonly question = computed<ChoiceQuestion>(() => ({
    heading: this.translate('marital-status', 'MARITAL_STATUS'),
    label: 'onboarding.personal-details.MARITAL_STATUS',
    options: this.options(),
    control: this.inforForm.controls.maritalStatus,
    relevance: {
      title: this.texts.instant(
        'onboarding.personal-details.marital-status.UNDERSTANDING_DIFFERENT_FAMILIAL_SITUATIONS',
      ) as string,
      description: this.translate('marital-status', 'RELEVANT_FOR_US'),
    },
  }));
}
