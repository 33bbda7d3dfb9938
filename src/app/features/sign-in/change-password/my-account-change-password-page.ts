import { Component, computed, DestroyRef, inject } from '@angular/core';
import { Config } from '@ionic/angular/config';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { catchError, EMPTY, tap } from 'rxjs';
import { isUnanswered, SessionTimedOutError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { ChangePasswordComponent } from './change-password-component';
import { ChangePasswordFormModel } from './change-password-form-model';
import { ChangePasswordService } from './change-password-service';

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

  readonly submit = exclusive(() => {
    if (this.form.formGroup.invalid) return EMPTY;
    return this.service.submitChangePassword(this.form.formGroup.getRawValue()).pipe(
      withLoader(),
      tap(() => {
        this.form.formGroup.reset(); // the leave guard asks only while something is typed
        const tell = () => this.overlays.showDismissToast('changePassword.CHANGE_PASSWORD_SUCCESS', 'information');
        // Only then, so that the message stands below the header of the next page, not below this page's "Back".
        void this.navigation.navigateRoot(appRoutePaths.myAccount, { animationDirection: 'back' }).finally(tell);
      }),
      catchError((failure: unknown) => {
        const isWrong = failure instanceof SessionTimedOutError;
        if (!isWrong && !isUnanswered(failure)) throw failure;
        const key = isWrong ? 'app.PASSWORD_INCORRECT' : 'changePassword.MAY_BE_SAVED';
        throw new Error(this.translate.instant(key) as string, { cause: failure });
      }),
    );
  });

  constructor() {
    // A swipe back would take the page away before the patient is asked whether to discard what was typed.
    const pages = inject(IonRouterOutlet);
    const hasSwipe = inject(Config).getBoolean('swipeBackEnabled');
    pages.swipeGesture = false;
    inject(DestroyRef).onDestroy(() => {
      pages.swipeGesture = hasSwipe;
    });
  }

  protected cancel(): void {
    void this.navigation.navigateBack(appRoutePaths.myAccount);
  }
}
