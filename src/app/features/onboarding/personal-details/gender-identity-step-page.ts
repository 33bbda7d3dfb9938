/*
 * Shows one or two fields of the personal details, depending on the practice. The sex is required
 * in each case, while the gender identity appears when the practice's settings include it. That
 * one setting, read through hasGenderIdentity, controls both the template and the list of asked
 * details, so the two stay in step.
 */
import { Component, computed } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { SexEnum } from '../../../api/portal/demographics-enums';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { enumOptions, genderIdentityOptions } from '../../../shared/record/record-options';
import { SelectorComponent } from '../../../shared/record/selector-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** Asks for the gender identity, and for the sex that the insurance knows. */
@Component({
  selector: 'kpt-gender-identity',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    QuestionComponent,
    ReactiveFormsModule,
    SelectComponent,
    SelectorComponent,
  ],
  template: `
    <kpt-question
      [heading]="translate('gender-identity', 'HOW_WOULD_YOU_')"
      [relevance]="relevance()"
      [wrongDetails]="wrongDetails()"
    >
      <form kptFormValidator [formGroup]="formGroup">
        @if (hasGenderIdentity()) {
          <kpt-field label="onboarding.personal-details.GENDER_IDENTITY">
            <kpt-selector
              formControlName="genderIdentity"
              placeholder="onboarding.personal-details.GENDER_IDENTITY"
              takesText
              [dataSource]="genderIdentities"
            />
          </kpt-field>
        }
        <kpt-field required label="onboarding.personal-details.SEX_AS_MATCHING_">
          <kpt-select placeholder="app.SELECT_ONE" [control]="inforForm.controls.sex" [dataSource]="sexes()" />
        </kpt-field>
      </form>
    </kpt-question>
  `,
})
export class GenderIdentityStepPage extends PersonalDetailsStepBasePage {
  protected readonly sexes = enumOptions(SexEnum, 'SexEnum');
  protected readonly genderIdentities = genderIdentityOptions();
  /**
   * False until the practice's settings have arrived, and also when they lack this entry, so the
   * field can appear after the page is shown.
   */
  protected readonly hasGenderIdentity = computed(() => this.practice()?.includePronounsAndGenderIdentity === true);
  protected readonly relevance = computed(() => ({
    title: this.translate('gender-identity', 'INSURANCE_REQUIREMENTS'),
    description: this.translate('gender-identity', 'RELEVANT_FOR_US'),
  }));
  /**
   * A function, so each call sees the current setting. A hidden gender identity is left out: the
   * list is then just 'sex'.
   */
  protected readonly asked = (): readonly DetailName[] =>
    this.hasGenderIdentity() ? ['sex', 'genderIdentity'] : ['sex'];

  /**
   * The form comes from the base class and exists after super(). Requiring the sex here matches
   * the required mark on its field in the template.
   */
  constructor() {
    super();
    this.inforForm.makeSexRequired();
  }
}
