import { Component, effect, inject, input, viewChild } from '@angular/core';
import type { IonContent } from '@ionic/angular/ion-content';
import { combineLatest } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailAddressesFormComponent } from '../../../shared/email/email-addresses-form-component';
import { EmailAddressesFormModel } from '../../../shared/forms/email-addresses-form-model';
import { MyAccountSaveSectionEnum } from '../my-account-service';
import { MyAccountSectionBase } from './my-account-section-base';

/** The patient's e-mail addresses. The one to sign in with is saved by verifying it, not with the others. */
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
  /** Its section is the open one. */
  readonly isActive = input(false);
  readonly hidePortalEmail = input(false);
  /** For the account settings: only the address to sign in with, which waits for no save. */
  readonly hideNonPortalEmails = input(false);

  private readonly fields = viewChild.required(EmailAddressesFormComponent);
  protected readonly form = new EmailAddressesFormModel(false, inject(StorageHelper));
  protected readonly target = MyAccountSaveSectionEnum.EmailAddresses;
  private formValid = false;

  constructor() {
    super();
    // What was typed in the account settings is given up when they close: no save would ever send it.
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
        if (this.hideNonPortalEmails()) return; // else it would answer for the section that is saved
        this.myAccount.setMyAccountFormStatus({ isEmailAddressesFormValid: this.formValid });
      },
    );
    // The other section may have verified it.
    this.follow(this.myAccount.verifiedEmail$, (email) => {
      this.form.updatePortalEmail(email, true);
    });
  }

  protected isValid(): boolean {
    return this.formValid;
  }

  protected getModel(): PatientDemographics | undefined {
    return this.hideNonPortalEmails() ? undefined : this.form.getModel();
  }

  protected onPatientChanged({ emails }: PatientDemographics): void {
    if (emails) this.form.updateData(emails, this.myAccount.isEmailVerified);
  }

  /** What was verified here may be edited again. */
  resetDisableEmailPortal(): void {
    this.form.isChangedEmailVerified = false;
  }

  setFocusPortalEmail(content: IonContent): Promise<void> {
    return this.fields().setFocusPortalEmail(content);
  }
}
