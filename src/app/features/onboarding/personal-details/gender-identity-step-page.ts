import { Component, computed, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslateService } from '@ngx-translate/core';
import { SexEnum } from '../../../api/portal/demographics-enums';
import { ListOption } from '../../../base/helpers/list-option';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { enumOptions, GenderIdentityOptions } from '../../../shared/record/record-options';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** How the patient is seen by themself, and by the insurance. */
@Component({
  selector: 'kpt-gender-identity',
  imports: [FieldComponent, FormValidatorDirective, QuestionComponent, ReactiveFormsModule, SelectComponent],
  template: `
    <kpt-question
      [heading]="translate('gender-identity', 'HOW_WOULD_YOU_')"
      [relevance]="relevance()"
      [wrongDetails]="wrongDetails()"
    >
      <form kptFormValidator [formGroup]="formGroup">
        @if (hasGenderIdentity()) {
          <kpt-field label="onboarding.personal-details.GENDER_IDENTITY">
            <kpt-select
              placeholder="onboarding.personal-details.GENDER_IDENTITY"
              [control]="inforForm.controls.genderIdentity"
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
  private readonly texts = inject(TranslateService);
  protected readonly sexes = enumOptions(SexEnum, 'SexEnum');
  protected readonly genderIdentities = GenderIdentityOptions.map(
    ({ value, text }) => new ListOption(value, this.texts.instant(text) as string),
  );
  protected readonly hasGenderIdentity = computed(() => this.practice()?.includePronounsAndGenderIdentity === true);
  protected readonly relevance = computed(() => ({
    title: this.translate('gender-identity', 'INSURANCE_REQUIREMENTS'),
    description: this.translate('gender-identity', 'RELEVANT_FOR_US'),
  }));
  protected readonly asked = (): readonly DetailName[] =>
    this.hasGenderIdentity() ? ['sex', 'genderIdentity'] : ['sex'];

  constructor() {
    super();
    this.inforForm.makeSexRequired();
  }
}
