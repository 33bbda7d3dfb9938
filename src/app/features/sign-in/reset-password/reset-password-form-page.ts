import { Component, inject, type OnInit, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, EMPTY, ignoreElements, type Observable, switchMap } from 'rxjs';
import { isRefusal, SessionTimedOutError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { ToastService } from '../../../base/feedback/toast-service';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { AppSettingsService } from '../../../core/config/app-settings-service';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { LaterDirective } from '../../../shared/pages/later-directive';
import { foreignServerWarning } from '../../../shared/sign-in-frame/foreign-server-warning';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { LogoComponent } from '../../../shared/widgets/logo-component';
import { PasswordComponent } from '../../../shared/widgets/password-component';
import { ResetPasswordFormModel } from './reset-password-form-model';
import { ResetPasswordService } from './reset-password-service';

/** Where the mailed link to a new password leads. */
@Component({
  selector: 'kpt-reset-password-form',
  templateUrl: './reset-password-form-page.html',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    IonButton,
    IonContent,
    IonHeader,
    IonToolbar,
    LaterDirective,
    LogoComponent,
    PasswordComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class ResetPasswordFormPage implements OnInit {
  private readonly service = inject(ResetPasswordService);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastService);
  private readonly overlays = inject(Overlays);
  private readonly settings = inject(AppSettingsService);
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly practiceRoute = this.params.get('practiceRoute') ?? '';
  private readonly resetPasswordKey = this.params.get('key') ?? '';

  protected readonly form = new ResetPasswordFormModel();
  protected readonly isInvalid = isInvalid(this.form.formGroup);
  protected readonly serverWarning = foreignServerWarning();
  protected readonly practiceName = signal('');
  /** Whether an answer got lost: the password may be saved then, and the key used up. */
  private mayBeSaved = false;

  ngOnInit(): void {
    this.overlays.closeAllOverlays();
    this.service.getPracticeName(this.practiceRoute).subscribe((name) => {
      this.practiceName.set(name);
    });
    if (this.settings.getForeignHost() !== undefined) return; // the page first warns of the server that would get the key
    this.verifyResetPasswordKey()
      .pipe(withLoader())
      .subscribe({ error: () => undefined }); // `submit` checks the key again
  }

  /** Saves the password, once: a second tap would find the key used up. */
  protected readonly submit = exclusive(() => {
    if (this.form.formGroup.invalid) return EMPTY;
    return this.verifyResetPasswordKey().pipe(
      switchMap(() => this.service.resetPassword({ password: this.form.controls.password.value })),
      switchMap(() => {
        void this.toasts.success('resetPassword.SUCCESS_MESSAGE');
        return this.navigateToLogin();
      }),
      withLoader(),
      catchError((failure: unknown) => {
        this.mayBeSaved ||= !isRefusal(failure);
        void this.toasts.error('resetPassword.FAIL_MESSAGE');
        return EMPTY;
      }),
    );
  });

  /** Leaves the page, which ends the session that the key has opened. */
  protected navigateToLogin(): Promise<boolean> {
    return this.navigation.navigateRoot(appRoutePaths.login);
  }

  /** Opens a session with the key. If the key is no good, it leads to the first screen and emits nothing. */
  private verifyResetPasswordKey(): Observable<unknown> {
    return this.service.getResetPasswordToken({ key: this.resetPasswordKey, routeName: this.practiceRoute }).pipe(
      catchError((failure: unknown) => {
        if (!(failure instanceof SessionTimedOutError)) throw failure;
        void (this.mayBeSaved
          ? this.toasts.warn('resetPassword.MAY_BE_SAVED')
          : this.toasts.error('resetPassword.INVALID_KEY'));
        return defer(() => this.navigateToLogin()).pipe(ignoreElements());
      }),
    );
  }
}
