import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { SessionTimedOutError } from '../../../core/errors/errors';
import { Overlays } from '../../../shared/feedback/overlays';
import { tellNoConnection } from '../../../shared/feedback/tell-no-connection';
import { withLoader } from '../../../shared/feedback/with-loader';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { ChangePasswordComponent } from './change-password-component';
import { ChangePasswordFormModel } from './change-password-form-model';
import { ChangePasswordService } from './change-password-service';

const myAccount = '/app/pages/my-account';

/** A new password for somebody who is signed in. */
@Component({
  selector: 'kpt-my-account-change-password',
  imports: [BottomNavComponent, ChangePasswordComponent, IonContent],
  template: `
    <ion-content><kpt-change-password [form]="form" /></ion-content>
    <kpt-bottom-nav [primaryButtonOptions]="saveButton()" (cancel)="cancel()" (save)="submit()" />
  `,
})
export class MyAccountChangePasswordPage {
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly service = inject(ChangePasswordService);
  private readonly translate = inject(TranslateService);

  readonly form = new ChangePasswordFormModel(this.translate);
  private readonly isInvalid = isInvalid(this.form.formGroup);
  protected readonly saveButton = computed(() => ({ text: 'app.SAVE', enabled: !this.isInvalid() }));

  protected cancel(): void {
    void this.navigation.navigateBack(myAccount);
  }

  protected submit(): void {
    if (this.form.formGroup.invalid) return;
    this.service
      .submitChangePassword(this.form.formGroup.getRawValue())
      .pipe(withLoader(), tellNoConnection(this.translate))
      .subscribe({
        next: () => {
          this.form.formGroup.reset(); // nothing is left to lose, so the page may be left
          void this.overlays.showDismissToast(this.text('changePassword.CHANGE_PASSWORD_SUCCESS'), 'information');
          void this.navigation.navigateRoot(myAccount, { animationDirection: 'back' });
        },
        error: (failure: unknown) => {
          const isRefused = failure instanceof SessionTimedOutError;
          reportError(isRefused ? new Error(this.text('app.PASSWORD_INCORRECT')) : failure);
        },
      });
  }

  private text(key: string): string {
    return this.translate.instant(key) as string;
  }
}
