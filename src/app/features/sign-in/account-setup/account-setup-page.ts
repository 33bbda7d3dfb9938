/*
 * Collects the email address and the password for a new account and submits them. On opening, the
 * address field is locked until the known address has been loaded or the loading has failed.
 * Submitting needs both forms to be valid; the service then makes the account and also opens the
 * next page, so nothing here reacts to success. A complaint about the address unlocks it for
 * another try, while other failures are passed on to the caller.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, combineLatest, EMPTY, from, map, switchMap } from 'rxjs';
import { BadRequestError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { ToastService } from '../../../base/feedback/toast-service';
import { exclusive } from '../../../base/helpers/exclusive';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailAddressesFormComponent } from '../../../shared/email/email-addresses-form-component';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { LaterDirective } from '../../../shared/pages/later-directive';
import { EmailAddressesFormModel } from '../../../shared/record/email-addresses-form-model';
import { foreignServerWarning } from '../../../shared/sign-in-frame/foreign-server-warning';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { LogoComponent } from '../../../shared/widgets/logo-component';
import { OnboardingFooterComponent } from '../../../shared/widgets/onboarding-footer-component';
import { PasswordComponent } from '../../../shared/widgets/password-component';
import { AccountSetupFormModel } from './account-setup-form-model';
import { AccountSetupService } from './account-setup-service';

/** Where a person who has activated an account sets the email address and the password. */
@Component({
  selector: 'kpt-account-setup',
  templateUrl: './account-setup-page.html',
  imports: [
    EmailAddressesFormComponent,
    FieldComponent,
    FormValidatorDirective,
    IonContent,
    IonSpinner,
    LaterDirective,
    LoginHeaderComponent,
    LogoComponent,
    OnboardingFooterComponent,
    PasswordComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class AccountSetupPage implements OnInit {
  private readonly accountSetup = inject(AccountSetupService);
  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);
  private readonly toasts = inject(ToastService);

  protected readonly serverWarning = foreignServerWarning();
  /**
   * Needs the storage because the checked date of birth is read from there when the form is
   * submitted.
   */
  protected readonly accountSetupForm = new AccountSetupFormModel(this.storage);
  protected readonly passwords = this.accountSetupForm.formGroup.controls;
  protected readonly isAccountInvalid = isInvalid(this.accountSetupForm.formGroup);

  protected readonly emailForm = new EmailAddressesFormModel(false, this.storage);
  /**
   * True blocks submitting. The combination emits only after both sources have, and statusChanges
   * doesn't emit on subscribing, so the initial true holds until the form's first status change.
   * With a verified address and a valid form the result is false; if either is missing it is true.
   */
  protected readonly emailFormInvalid = toSignal(
    combineLatest([this.emailForm.isCurrentEmailVerified(), this.emailForm.formGroup.statusChanges]).pipe(
      map(([isVerified]) => !isVerified || !this.emailForm.formGroup.valid),
    ),
    { initialValue: true },
  );

  ngOnInit(): void {
    const { portalEmail } = this.emailForm.controls;
    portalEmail.disable(); // the loaded address will replace what is typed now
    this.accountSetup.loadPortalEmail().subscribe({
      next: ({ email, isVerified }) => {
        this.emailForm.updatePortalEmail(email, isVerified);
      },
      // Without a loaded address the person has to type one, so the field is opened again. The
      // failure is still reported, but reportError doesn't throw.
      error: (failure: unknown) => {
        portalEmail.enable();
        reportError(failure);
      },
    });
  }

  protected readonly submit = exclusive(() => {
    // Ends without a request while either form is invalid.
    if (this.isAccountInvalid() || this.emailFormInvalid()) return EMPTY;
    void this.overlays.closeToasts(); // toasts of the last try
    // The address travels beside the account, not in it: the service uses it as the user name when
    // it asks about biometrics.
    return from(this.accountSetupForm.getModels()).pipe(
      switchMap((account) => this.accountSetup.submit(account, this.emailForm.verifiedEmail)),
      catchError((failure: unknown) => {
        // Either deals with the failure or throws. A throw in here becomes the error of the
        // stream, so EMPTY is reached only when the patient has been told about the address.
        this.explain(failure);
        return EMPTY;
      }),
    );
  });

  protected async navigateToLogin(): Promise<void> {
    await this.auth.logOut(false); // the sign-in page would send a signed-in patient straight back
    await this.navigation.navigateRoot(appRoutePaths.loginForm);
  }

  /**
   * Returns only for a bad request whose message contains "email" in upper or lower case. For
   * example, a BadRequestError saying "Email is taken" leads to the warning, but a plain Error
   * with the same text is thrown on. A failure without a message is replaced by a general one, so
   * that there is something to show.
   */
  private explain(failure: unknown): void {
    const isAboutEmail = failure instanceof BadRequestError && failure.message.toLowerCase().includes('email');
    if (!isAboutEmail) {
      const { message } = failure as { message?: string };
      throw message ? failure : new Error('An unknown error occurred, please try again or contact support.');
    }
    void this.toasts.warn('onboarding.email-addresses.PORTAL_EMAIL_IN_USE');
    this.emailForm.isChangedEmailVerified = false; // unlocks the address
    // Emits a status again, on which emailFormInvalid is worked out anew with the changed flag.
    this.emailForm.formGroup.updateValueAndValidity();
  }
}
