import { Component } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { EmergencyContactFieldsComponent } from '../../../shared/record/emergency-contact-fields-component';
import { EmergencyContactFormModel } from '../../../shared/record/emergency-contact-form-model';
import { ContactInformationSectionEnum, OnboardingStepEnum } from '../engine/onboarding-step-table';
import { QuestionComponent } from '../question-component';
import { SavingStepPage } from '../saving-step-page';

@Component({
  selector: 'kpt-emergency-contact',
  imports: [EmergencyContactFieldsComponent, QuestionComponent],
  template: `
    <kpt-question [heading]="translateForPersona('contact-information', 'WHO_IS_EMERGENCY_CONTACT')">
      <kpt-emergency-contact-fields [form]="emergencyContactForm" />
    </kpt-question>
  `,
})
export class EmergencyContactStepPage extends SavingStepPage {
  protected readonly emergencyContactForm = new EmergencyContactFormModel();
  protected readonly formGroup = this.emergencyContactForm.formGroup;

  protected onPatientChanged({ emergencyContact }: PatientDemographics, record: PatientDemographics): void {
    this.emergencyContactForm.update(emergencyContact, record.emergencyContact ?? {});
  }

  protected override getAnswer(): PatientDemographics {
    return { emergencyContact: this.formGroup.getRawValue() };
  }

  protected save(): Observable<unknown> {
    return this.send(
      this.getAnswer(),
      OnboardingStepEnum.ContactInformation,
      ContactInformationSectionEnum.EmergencyContacts,
    );
  }
}
