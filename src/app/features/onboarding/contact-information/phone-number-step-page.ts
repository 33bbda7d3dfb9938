import { Component } from '@angular/core';
import type { Observable } from 'rxjs';
import { PhoneTypeEnum } from '../../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { isNotChosen } from '../../../shared/forms/required-option-when-validator';
import { PhoneNumbersFormModel } from '../../../shared/record/phone-numbers-form-model';
import { PhoneRowsComponent } from '../../../shared/record/phone-rows-component';
import { enumOptions } from '../../../shared/record/record-options';
import { ContactInformationSectionEnum, OnboardingStepEnum } from '../engine/onboarding-step-table';
import { QuestionComponent } from '../question-component';
import { SavingStepPage } from '../saving-step-page';

@Component({
  selector: 'kpt-phone-number',
  imports: [PhoneRowsComponent, QuestionComponent],
  template: `
    <kpt-question [heading]="translateForPersona('contact-information', 'WHAT_IS_PHONE_NUMBER')">
      <kpt-phone-rows [form]="phoneNumbersForm" [phoneTypes]="phoneTypes()" (addAnother)="addAnotherPhone()" />
    </kpt-question>
  `,
})
export class PhoneNumberStepPage extends SavingStepPage {
  protected readonly phoneNumbersForm = new PhoneNumbersFormModel();
  protected readonly formGroup = this.phoneNumbersForm.formGroup;
  protected readonly phoneTypes = enumOptions(PhoneTypeEnum, 'PhoneTypeEnum');

  protected addAnotherPhone(): void {
    this.phoneNumbersForm.add({});
  }

  /** Proposes "mobile" for the first number: for most people it is the phone in their hand. */
  protected onPatientChanged({ telecoms }: PatientDemographics, record: PatientDemographics): void {
    const [first = {}, ...others] = telecoms ?? [];
    const withType = isNotChosen(first.phoneType) ? { ...first, phoneType: PhoneTypeEnum.Mobile } : first;
    this.phoneNumbersForm.update([withType, ...others], record.telecoms ?? []);
  }

  protected override getAnswer(): PatientDemographics {
    return this.formGroup.getRawValue();
  }

  protected save(): Observable<unknown> {
    return this.send(
      { telecoms: this.phoneNumbersForm.getModel() },
      OnboardingStepEnum.ContactInformation,
      ContactInformationSectionEnum.PhoneNumer,
    );
  }
}
