import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import type { PatientBillingInfoDto } from '../../../api/portal/billing';
import { AppLogger } from '../../../core/logging/app-logger';
import { BillingService } from '../../billing/billing-service';
import { BillingInformationSource } from '../../billing/cards/billing-information-source';
import { CardFormModel } from '../../billing/cards/card-form-model';
import { CardFieldsComponent } from '../../billing/parts/card-fields-component';
import { OnboardingStepEnum } from '../engine/onboarding-step-table';
import { SavingStepPage } from '../saving-step-page';

/** Puts a card on file. */
@Component({
  selector: 'kpt-credit-card-details',
  imports: [CardFieldsComponent, IonContent, TranslatePipe],
  template: `
    <ion-content>
      <h1>{{ 'billing.PLACE_ON_FILE' | translate }}</h1>
      <kpt-card-fields [form]="form" />
    </ion-content>
  `,
})
export class CreditCardDetailsPage extends SavingStepPage {
  private readonly billing = inject(BillingService);
  protected readonly form = new CardFormModel({}, null, null, true);
  protected readonly formGroup = this.form.formGroup;

  constructor() {
    super();
    const logger = inject(AppLogger);
    this.onboarding.updateSkipThisStep(OnboardingStepEnum.CreditCardInfo);
    this.onboarding.billingInfo$.pipe(takeUntilDestroyed()).subscribe({
      next: (info) => {
        this.setFormData(info);
      },
      error: (failure: unknown) => {
        logger.error('No billing information: the patient types it', failure);
      },
    });
  }

  protected save(): Observable<unknown> {
    return this.billing.addPaymentCard(this.form.getModel());
  }

  /**
   * If the next page or the end of onboarding fails, the patient returns to the start of this step: this page would ask
   * for the card again.
   */
  protected override async onSuccess(): Promise<void> {
    const { currentStep: step } = this.onboarding;
    const isThere = this.onboarding.navigate('next', true);
    this.onboarding.previousStep = { step, question: 0 };
    await isThere.catch(async (failure: unknown) => {
      await this.onboarding.navigateToStep(OnboardingStepEnum.CreditCardInfo);
      throw failure;
    });
  }

  /** Does nothing: a card is no part of the record. */
  protected onPatientChanged(): void {
    return;
  }

  /** Fills the form, but keeps what the patient has typed already. */
  private setFormData({ patientBillingInformation, guarantorBillingInformation }: PatientBillingInfoDto): void {
    if (this.form.formGroup.controls.billingDetails.dirty) {
      Object.assign(this.form, { patientBillingInformation, guarantorBillingInformation });
      return;
    }
    this.form.updateBillingDetails(patientBillingInformation, BillingInformationSource.patient);
    this.form.updateBillingDetails(guarantorBillingInformation, BillingInformationSource.guarantor);
  }
}
