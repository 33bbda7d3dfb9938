import { Component, effect, inject, input, viewChild } from '@angular/core';
import type { IonContent } from '@ionic/angular/ion-content';
import { combineLatest } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailAddressesFormComponent } from '../../../shared/email/email-addresses-form-component';
import { EmailAddressesFormModel } from '../../../shared/record/email-addresses-form-model';
import { MyAccountSaveSectionEnum } from '../my-account-service';
import { MyAccountSectionBase } from './my-account-section-base';

/** The patient's email addresses. The one for signing in is saved when it is verified, the others by "Save". */
@Component({
  selector: 'kpt-email-addresses',
  imports: [EmailAddressesFormComponent],
  template: `
    <kpt-email-addresses-form
      [emailForm]="form"
      [hidePortalEmail]="hidePortalEmail()"
      [hideNonPortalEmails]="hideNonPortalEmails()"
    />
  `,
})
export class MyAccountEmailAddressesComponent extends MyAccountSectionBase {
  /** Whether the section around it is open. */
  readonly isActive = input(false);
  readonly hidePortalEmail = input(false);
  /** Shows only the sign-in address, as in the account settings. */
  readonly hideNonPortalEmails = input(false);

  private readonly fields = viewChild.required(EmailAddressesFormComponent);
  protected readonly form = new EmailAddressesFormModel(false, inject(StorageHelper));
  private formValid = false;

  constructor() {
    super();
    // Drops what was typed in the account settings when they close: "Save" wouldn't send it.
    effect(() => {
      if (this.isActive() || !this.hideNonPortalEmails()) return;
      this.resetDisableEmailPortal();
      this.onPatientChanged(this.myAccount.account);
    });
  }

  protected initializeFormControls(): void {
    this.follow(
      combineLatest([this.form.formGroup.statusChanges, this.form.isCurrentEmailVerified()]),
      ([status, isCurrentEmailVerified]) => {
        this.formValid = status === 'VALID' && isCurrentEmailVerified;
        if (this.hideNonPortalEmails()) return; // only the section with all addresses reports this
        this.myAccount.setMyAccountFormStatus({ isEmailAddressesFormValid: this.formValid });
      },
    );
    // Shows a sign-in address that was verified in the other section.
    this.follow(this.myAccount.verifiedEmail$, (email) => {
      this.form.updatePortalEmail(email, true);
    });
  }

  protected isValid(): boolean {
    return this.formValid;
  }

  protected get target(): MyAccountSaveSectionEnum | undefined {
    return this.hideNonPortalEmails() ? undefined : MyAccountSaveSectionEnum.EmailAddresses;
  }

  protected getModel(): PatientDemographics {
    return this.form.getModel();
  }

  protected onPatientChanged({ emails }: PatientDemographics): void {
    if (emails) this.form.updateData(emails, this.myAccount.isEmailVerified);
  }

  /** Lets the patient edit the sign-in address again after verifying it. */
  resetDisableEmailPortal(): void {
    this.form.isChangedEmailVerified = false;
  }

  setFocusPortalEmail(content: IonContent): Promise<void> {
    return this.fields().setFocusPortalEmail(content);
  }
}
