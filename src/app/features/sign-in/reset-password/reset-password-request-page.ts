import { Component, computed, inject, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, EMPTY, type Observable, of, switchMap, tap } from 'rxjs';
import { BadRequestError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { RecaptchaTokens } from '../../../core/session/recaptcha-tokens';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { LaterDirective } from '../../../shared/pages/later-directive';
import { foreignServerWarning } from '../../../shared/sign-in-frame/foreign-server-warning';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { ProblemComponent } from '../../../shared/widgets/problem-component';
import { ResetPasswordRequestFormModel } from './reset-password-request-form-model';
import { ResetPasswordService } from './reset-password-service';

@Component({
  selector: 'kpt-reset-password-request',
  templateUrl: './reset-password-request-page.html',
  imports: [
    BottomNavComponent,
    FieldComponent,
    FormValidatorDirective,
    IonContent,
    IonInput,
    LaterDirective,
    LoginHeaderComponent,
    ProblemComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class ResetPasswordRequestPage {
  private readonly service = inject(ResetPasswordService);
  private readonly recaptcha = inject(RecaptchaTokens);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly logger = inject(AppLogger);

  protected readonly form = new ResetPasswordRequestFormModel();
  protected readonly serverWarning = foreignServerWarning();
  protected readonly hasFailed = signal(false);
  private readonly isInvalid = isInvalid(this.form.formGroup);
  protected readonly submitButton = computed(() => ({ text: 'login.SEND_EMAIL_LINK', enabled: !this.isInvalid() }));

  ionViewWillEnter(): void {
    this.overlays.closeAllOverlays();
  }

  protected readonly submit = exclusive(() => {
    if (this.form.formGroup.invalid) return EMPTY;
    return this.sendRequest().pipe(
      withLoader(),
      tap(() => {
        this.cancel();
        void this.overlays.showDismissToast('resetPassword.REQUEST_SENT_MESSAGE', 'information');
      }),
      catchError((failure: unknown) => {
        this.logger.error('Error requesting a new password', failure);
        this.hasFailed.set(true);
        return EMPTY;
      }),
    );
  });

  protected cancel(): void {
    void this.navigation.navigateBack(appRoutePaths.login);
  }

  private sendRequest(): Observable<unknown> {
    return defer(() => this.recaptcha.execute('SendResetPasswordRequest')).pipe(
      switchMap((recaptchaToken) =>
        this.service.requestResetPassword({ ...this.form.formGroup.getRawValue(), recaptchaToken }),
      ),
      catchError((failure: unknown) => {
        // A refusal looks like success: nobody learns here who has an account.
        if (BadRequestError.isBadRequestError(failure)) return of(null);
        throw failure;
      }),
    );
  }
}
