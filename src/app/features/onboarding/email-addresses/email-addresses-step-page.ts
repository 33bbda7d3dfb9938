import { Component, computed, inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PatientDemographics, PatientEmail } from '../../../api/portal/patient-demographics';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailAddressesFormComponent } from '../../../shared/email/email-addresses-form-component';
import { syncEmailsWithStoredPortalEmail } from '../../../shared/forms/sync-emails-with-stored-portal-email';
import { EmailAddressesFormModel } from '../../../shared/record/email-addresses-form-model';
import { OnboardingStepEnum } from '../engine/onboarding-step-table';
import { QuestionComponent } from '../question-component';
import { SavingStepPage } from '../saving-step-page';

/** Asks for email addresses. A patient must verify the sign-in address to go on, a guardian needn't. */
@Component({
  selector: 'kpt-email-addresses',
  imports: [EmailAddressesFormComponent, QuestionComponent],
  template: `
    <kpt-question [heading]="title()">
      @if (isFilled()) {
        <kpt-email-addresses-form [emailForm]="emailForm" [hidePortalEmail]="hidePortalEmail()" />
      }
    </kpt-question>
  `,
})
export class EmailAddressesStepPage extends SavingStepPage {
  private readonly storage = inject(StorageHelper);
  protected readonly emailForm = new EmailAddressesFormModel(true, this.storage);
  protected readonly formGroup = this.emailForm.formGroup;
  protected readonly hidePortalEmail = signal(false);
  protected readonly title = computed(() =>
    this.translateForPersona('email-addresses', 'WHAT_ARE_YOUR_EMAIL_ADDRESSES'),
  );
  /** Whether the known addresses are in the form. Until then the form is hidden: they would replace what was typed. */
  protected readonly isFilled = signal(false);

  protected get isEmailVerified(): boolean {
    return this.emailForm.isCurrentEmailVerifiedSubject.value;
  }

  protected onPatientChanged({ emails }: PatientDemographics): void {
    const isVerified = this.storage.read(StorageHelper.isEmailVerifiedKey) ?? false;
    syncEmailsWithStoredPortalEmail(this.storage, emails).subscribe((known) => {
      this.isFilled.set(true); // first, since `isInvalid` reads it when the form changes
      this.emailForm.updateData(known, isVerified);
      this.hidePortalEmail.set(isVerified);
    });
  }

  /** Also true until the addresses are loaded: saving would delete those that are missing. */
  protected override isInvalid(): boolean {
    if (!this.isFilled()) return true;
    return !this.isGuardian() && (super.isInvalid() || !this.isEmailVerified);
  }

  protected save(): Observable<unknown> {
    return this.send({ emails: this.getEmails() }, OnboardingStepEnum.EmailAddresses);
  }

  /** A guardian signs in with another address: the record keeps the patient's. */
  private getEmails(): PatientEmail[] {
    const { emails } = this.emailForm.getModel();
    if (!this.isGuardian()) return emails;
    const ofPatient = this.onboarding.patient?.emails?.filter(isPortalEmail) ?? [];
    return [...ofPatient, ...emails.filter((email) => !isPortalEmail(email))];
  }
}

const isPortalEmail = ({ type }: PatientEmail) => type === 'Portal';
