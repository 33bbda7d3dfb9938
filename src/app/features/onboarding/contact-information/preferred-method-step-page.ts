import { Component, computed } from '@angular/core';
import type { Observable } from 'rxjs';
import { ConfidentialCommunicationEnum } from '../../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { ConfidentialCommunicationFormModel } from '../../../shared/record/confidential-communication-form-model';
import { enumOptions } from '../../../shared/record/record-options';
import { type ChoiceQuestion, ChoiceQuestionComponent } from '../choice-question-component';
import { ContactInformationSectionEnum, OnboardingStepEnum } from '../engine/onboarding-step-table';
import { SavingStepPage } from '../saving-step-page';

@Component({
  selector: 'kpt-preferred-method',
  imports: [ChoiceQuestionComponent],
  template: `<kpt-choice-question [question]="question()" />`,
})
export class PreferredMethodStepPage extends SavingStepPage {
  protected readonly preferencesForm = new ConfidentialCommunicationFormModel();
  protected readonly formGroup = this.preferencesForm.formGroup;
  private readonly options = enumOptions(ConfidentialCommunicationEnum, 'ConfidentialCommunicationEnum');
  protected readonly question = computed<ChoiceQuestion>(() => ({
    heading: this.translateForPersona('contact-information', 'WHAT_IS_PREFERRED_METHOD'),
    label: 'onboarding.contact-information.PREFERRED_METHOD',
    options: this.options(),
    control: this.preferencesForm.controls.confidentialCommunication,
  }));

  protected onPatientChanged({ preferences }: PatientDemographics): void {
    this.preferencesForm.update(preferences);
  }

  protected override getAnswer(): PatientDemographics {
    return { preferences: this.formGroup.getRawValue() };
  }

  protected save(): Observable<unknown> {
    return this.send(
      this.getAnswer(),
      OnboardingStepEnum.ContactInformation,
      ContactInformationSectionEnum.PreferedMethod,
    );
  }
}
