import { Component, inject, input, signal } from '@angular/core';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import type { GeographyData } from '../../../api/portal/practice-configuration';
import type { ListOption } from '../../../base/helpers/list-option';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { InsuranceChecks } from '../../insurance/parts/insurance-checks';
import { InsuranceCompanyService } from '../../insurance/parts/insurance-company-service';
import { InsuranceFormComponent } from '../../insurance/parts/insurance-form-component';
import { insuranceStateOptions } from '../../insurance/parts/insurance-state-options';
import { InsurancesFormModel } from '../../insurance/parts/insurances-form-model';
import { InsurancePhotoService } from '../../insurance/photo/insurance-photo-service';
import { MyAccountSaveSectionEnum } from '../my-account-service';
import { MyAccountSectionBase } from './my-account-section-base';

@Component({
  selector: 'kpt-insurance',
  imports: [InsuranceFormComponent],
  template: `
    <kpt-insurance-form [insurancesForm]="insurancesForm" [stateData]="stateData()" [isGuarantor]="isGuarantor()" />
  `,
})
export class MyAccountInsuranceComponent extends MyAccountSectionBase {
  readonly isGuarantor = input(false);

  private readonly checks = inject(InsuranceChecks);
  private readonly companies = inject(InsuranceCompanyService);
  private readonly photos = inject(InsurancePhotoService);
  private readonly practiceConfig = inject(PracticeConfigService);

  protected readonly target = MyAccountSaveSectionEnum.Insurances;
  protected readonly insurancesForm = new InsurancesFormModel();
  protected readonly stateData = signal<readonly ListOption[]>([]);

  protected initializeFormControls(): void {
    // Separate subscriptions: if one request fails, the form still gets the other answers.
    this.follow(this.companies.insuranceCompanies$, (companies) => {
      this.insurancesForm.setInsuranceCompanies(companies);
    });
    this.follow(this.practiceConfig.practiceConfigCache$(), ({ requireInsuranceInformation }) => {
      this.insurancesForm.setRequiredInsuranceInformation(!!requireInsuranceInformation);
    });
    this.follow(this.photos.loadFeatureFlag(), () => undefined);
    this.follow(this.insurancesForm.formGroup.statusChanges, () => {
      this.myAccount.setMyAccountFormStatus({ isInsurancesFormValid: this.isValid() });
    });
  }

  protected isValid(): boolean {
    return this.insurancesForm.formGroup.valid;
  }

  protected getModel(): PatientDemographics {
    return { insurances: this.insurancesForm.getModel() };
  }

  protected onPatientChanged({ insurances }: PatientDemographics): void {
    // Blank values for what a record lacks: without them, the form would keep its old ones.
    const [blank] = new InsurancesFormModel().array.getRawValue();
    const records = insurances?.length ? insurances : [{}];
    this.insurancesForm.update(records.map((insurance) => ({ ...blank, ...insurance })));
    this.photos.cleanUpDraftPhotos(insurances ?? []);
  }

  protected override onGeographyDataChanged(states: GeographyData): void {
    this.stateData.set(insuranceStateOptions(states));
  }

  /** Also false if the patient goes on to photograph a card: the section stays open. */
  protected override async canProceedWithSave(): Promise<boolean> {
    return this.isValid() && this.checks.canProceedWithSave(this.insurancesForm);
  }
}
