import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, type Observable } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { AddressRowsComponent } from '../../../shared/record/address-rows-component';
import { AddressesFormModel } from '../../../shared/record/addresses-form-model';
import { stateOptions } from '../../../shared/record/record-options';
import { ContactInformationSectionEnum, OnboardingStepEnum } from '../engine/onboarding-step-table';
import { QuestionComponent } from '../question-component';
import { SavingStepPage } from '../saving-step-page';

@Component({
  selector: 'kpt-address',
  imports: [AddressRowsComponent, QuestionComponent],
  template: `
    @let title = translateForPersona('contact-information', 'WHAT_IS_ADDRESS');
    <kpt-question [heading]="title">
      <kpt-address-rows [form]="addressesForm" [states]="states()" [heading]="title" />
    </kpt-question>
  `,
})
export class AddressStepPage extends SavingStepPage {
  protected readonly addressesForm = new AddressesFormModel();
  protected readonly formGroup = this.addressesForm.formGroup;
  protected readonly states = toSignal(this.onboarding.geographyDataChanged.pipe(map(stateOptions)), {
    requireSync: true,
  });

  protected onPatientChanged({ addresses }: PatientDemographics, record: PatientDemographics): void {
    this.addressesForm.update(addresses?.length ? addresses : [{ type: 'Home' }], record.addresses ?? []);
  }

  protected override getAnswer(): PatientDemographics {
    return this.formGroup.getRawValue();
  }

  protected save(): Observable<unknown> {
    return this.send(this.getAnswer(), OnboardingStepEnum.ContactInformation, ContactInformationSectionEnum.Addresses);
  }
}
