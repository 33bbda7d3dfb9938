import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { merge } from 'rxjs';
import { ConfidentialCommunicationEnum, PhoneTypeEnum } from '../../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import type { GeographyData } from '../../../api/portal/practice-configuration';
import { isEmptyObject } from '../../../base/helpers/emptiness';
import type { ListOption } from '../../../base/helpers/list-option';
import { hasEntry } from '../../../core/session/patient-details-service';
import { PatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { AddressRowsComponent } from '../../../shared/record/address-rows-component';
import { AddressesFormModel } from '../../../shared/record/addresses-form-model';
import { ConfidentialCommunicationFormModel } from '../../../shared/record/confidential-communication-form-model';
import { EmergencyContactFieldsComponent } from '../../../shared/record/emergency-contact-fields-component';
import { EmergencyContactFormModel } from '../../../shared/record/emergency-contact-form-model';
import { PhoneNumbersFormModel } from '../../../shared/record/phone-numbers-form-model';
import { PhoneRowsComponent } from '../../../shared/record/phone-rows-component';
import { enumOptions, stateOptions } from '../../../shared/record/record-options';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { MyAccountSaveSectionEnum } from '../my-account-service';
import { MyAccountSectionBase } from './my-account-section-base';

@Component({
  selector: 'kpt-contact-information',
  imports: [
    AddressRowsComponent,
    EmergencyContactFieldsComponent,
    FieldComponent,
    FormValidatorDirective,
    PhoneRowsComponent,
    ReactiveFormsModule,
    SelectComponent,
  ],
  template: `
    <kpt-address-rows
      [form]="addressesForm"
      [states]="stateData()"
      placeholder="app.TYPE_HERE"
      statePlaceholder="app.SELECT_ONE"
    />
    <hr />
    @if (!isConfidentialCommsPrefRemovalEnabled()) {
      <form kptFormValidator [formGroup]="preferencesForm.formGroup">
        <kpt-field label="my-account.PREFERRED_METHOD">
          <kpt-select
            formControlName="confidentialCommunication"
            placeholder="app.SELECT_ONE"
            [dataSource]="confidentialCommunicationData()"
          />
        </kpt-field>
      </form>
    }
    <kpt-phone-rows
      [form]="phoneNumbersForm"
      [phoneTypes]="phoneTypeData()"
      extensionPlaceholder="app.TYPE_HERE"
      (addAnother)="addAnotherMethod()"
    />
    <hr />
    <kpt-emergency-contact-fields [form]="emergencyContactForm" namePlaceholder="app.TYPE_HERE" />
  `,
  styles: `
    hr {
      margin: var(--space-s) var(--space-l) var(--space-l);
      border: 0;
      border-top: 1px solid var(--line);
    }
    kpt-address-rows:not(:has(.entry)),
    kpt-address-rows:not(:has(.entry)) + hr {
      display: none;
    }
  `,
})
export class MyAccountContactInformationComponent extends MyAccountSectionBase {
  protected readonly target = MyAccountSaveSectionEnum.ContactInformation;
  protected readonly addressesForm = new AddressesFormModel();
  protected readonly phoneNumbersForm = new PhoneNumbersFormModel();
  protected readonly preferencesForm = new ConfidentialCommunicationFormModel();
  protected readonly emergencyContactForm = new EmergencyContactFormModel();
  private readonly groups = [
    this.addressesForm,
    this.phoneNumbersForm,
    this.preferencesForm,
    this.emergencyContactForm,
  ].map(({ formGroup }) => formGroup);

  protected readonly stateData = signal<readonly ListOption[]>([]);
  protected readonly confidentialCommunicationData = enumOptions(
    ConfidentialCommunicationEnum,
    'ConfidentialCommunicationEnum',
  );
  protected readonly phoneTypeData = enumOptions(PhoneTypeEnum, 'PhoneTypeEnum');
  protected readonly isConfidentialCommsPrefRemovalEnabled = toSignal(
    inject(PatientPortalFeatureFlagService).isConfidentialCommsPrefRemovalEnabled(),
  );

  protected initializeFormControls(): void {
    this.follow(merge(...this.groups.map(({ statusChanges }) => statusChanges)), () => {
      this.myAccount.setMyAccountFormStatus({ isContactInformationFormValid: this.isValid() });
    });
  }

  protected isValid(): boolean {
    return this.groups.every(({ valid }) => valid);
  }

  protected getModel(): PatientDemographics {
    return {
      addresses: this.addressesForm.array.getRawValue(),
      telecoms: this.phoneNumbersForm.getModel(),
      emergencyContact: this.emergencyContactForm.formGroup.getRawValue(),
      preferences: this.preferencesForm.formGroup.getRawValue(),
    };
  }

  protected onPatientChanged(record: PatientDemographics): void {
    if (isEmptyObject(record)) return;
    // Some records begin with an empty address: whoever has another isn't asked for it here.
    const addresses = record.addresses?.filter(hasEntry);
    this.addressesForm.update(addresses?.length ? addresses : record.addresses);
    this.phoneNumbersForm.update(record.telecoms);
    this.preferencesForm.update(record.preferences);
    this.emergencyContactForm.update(record.emergencyContact);
  }

  protected override onGeographyDataChanged(states: GeographyData): void {
    this.stateData.set(stateOptions(states));
  }

  protected addAnotherMethod(): void {
    this.phoneNumbersForm.add({});
  }
}
