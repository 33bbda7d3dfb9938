import { FormGroup, Validators } from '@angular/forms';
import { BehaviorSubject, combineLatest, type Observable } from 'rxjs';
import type { PatientEmail } from '../../api/portal/patient-demographics';
import { StorageHelper } from '../../core/storage/storage-helper';
import { EmailValidator } from '../forms/email-validator';
import { patchControlValue, patchFormValues } from '../forms/patch-form';
import { RequiredWhenValidator } from '../forms/required-when-validator';
import { textControl } from '../forms/text-control';

/** The patient's e-mail addresses, and whether the one to sign in with is verified. */
export class EmailAddressesFormModel {
  readonly controls = { homeEmail: emailControl(), workEmail: emailControl(), portalEmail: emailControl() };
  readonly formGroup = new FormGroup(
    this.controls,
    RequiredWhenValidator.requiredWhen(() => this.portalEmailRequired, this.controls.portalEmail),
  );
  readonly isEmailVerifiedSubject = new BehaviorSubject(false);
  readonly isCurrentEmailVerifiedSubject = new BehaviorSubject(false);
  /** The address known to be verified. */
  verifiedEmail = '';
  /** Whether the patient has verified it in this form. */
  isChangedEmailVerified = false;

  constructor(
    readonly shouldDisableOnVerified: boolean,
    readonly storageHelper: StorageHelper,
    public portalEmailRequired = true,
  ) {
    this.formGroup.updateValueAndValidity(); // checks again: the first time, `portalEmailRequired` wasn't set yet
    combineLatest([this.isEmailVerifiedSubject, this.controls.portalEmail.valueChanges]).subscribe(
      ([verified, email]) => {
        this.isCurrentEmailVerifiedSubject.next(verified && email === this.verifiedEmail);
      },
    );
  }

  updateData(emails: readonly PatientEmail[] | null | undefined, verified: boolean): void {
    this.portalEmailRequired = !verified;
    patchFormValues(this.formGroup, this.getEmailFormValue(emails));
    this.updateIsEmailVerified(verified);
  }

  updatePortalEmail(email: string, verified: boolean): void {
    this.verifiedEmail = email;
    patchControlValue(this.controls.portalEmail, email);
    this.updateIsEmailVerified(verified);
  }

  updateIsEmailVerified(verified: boolean): void {
    const storedEmail = this.storageHelper.read(StorageHelper.portalUserEmailKey);
    const isProven = this.storageHelper.read(StorageHelper.isEmailVerifiedKey) !== false;
    // Ignores a stored address whose code was never entered.
    if (verified && storedEmail && isProven) this.verifiedEmail = storedEmail;
    this.isEmailVerifiedSubject.next(verified);
    if (verified && this.shouldDisableOnVerified) this.controls.portalEmail.disable();
    else this.controls.portalEmail.enable();
  }

  isEmailVerified(): Observable<boolean> {
    return this.isEmailVerifiedSubject.asObservable();
  }

  isCurrentEmailVerified(): Observable<boolean> {
    return this.isCurrentEmailVerifiedSubject.asObservable();
  }

  getModel(): { emails: PatientEmail[] } {
    const { portalEmail, homeEmail, workEmail } = this.formGroup.getRawValue();
    const emails: PatientEmail[] = [
      { type: 'Portal', emailAddress: portalEmail },
      { type: 'Home', emailAddress: homeEmail },
      { type: 'Work', emailAddress: workEmail },
    ];
    return { emails: emails.filter(({ emailAddress }) => emailAddress) };
  }

  getEmailFormValue(emails: readonly PatientEmail[] | null | undefined) {
    const find = (type: PatientEmail['type']) => emails?.find((email) => email.type === type)?.emailAddress ?? '';
    return { homeEmail: find('Home'), workEmail: find('Work'), portalEmail: find('Portal') };
  }
}

function emailControl() {
  return textControl('', Validators.maxLength(320), EmailValidator.create());
}
