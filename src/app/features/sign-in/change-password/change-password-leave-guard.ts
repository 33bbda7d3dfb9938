import { inject, Injectable } from '@angular/core';
import type { CanDeactivate, RouterStateSnapshot } from '@angular/router';
import { Overlays } from '../../../base/feedback/overlays';
import { isLoginUrl } from '../../../base/helpers/route-url-helpers';
import { askToDiscard } from '../../../shared/widgets/ask-to-discard';
import type { ChangePasswordFormModel } from './change-password-form-model';
import type { MyAccountChangePasswordPage } from './my-account-change-password-page';

interface LeftPage {
  readonly form: Pick<ChangePasswordFormModel, 'formGroup'>;
  readonly submit: Pick<MyAccountChangePasswordPage['submit'], 'isRunning'>;
}

/** Asks before typed passwords are lost, except on the way to the sign-in page. */
@Injectable({ providedIn: 'root' })
export class ChangePasswordLeaveGuard implements CanDeactivate<MyAccountChangePasswordPage> {
  private readonly overlays = inject(Overlays);
  /** The open question: a second quick tap waits for the same one. */
  private question: Promise<boolean> | undefined;

  async canDeactivate(
    { form: { formGroup }, submit }: LeftPage,
    _route: unknown,
    _state: unknown,
    nextState: Pick<RouterStateSnapshot, 'url'>,
  ): Promise<boolean> {
    const { newPassword, confirmPassword } = formGroup.getRawValue();
    const shouldBlock = formGroup.dirty && Boolean(newPassword || confirmPassword);
    if (isLoginUrl(nextState) || !shouldBlock) return true;
    if (submit.isRunning()) return false; // the page leads on by itself once the password is saved
    this.question ??= askToDiscard(this.overlays, { noText: 'changePassword.NO_RETURN' }).finally(() => {
      this.question = undefined;
    });
    if (!(await this.question)) return false;
    formGroup.reset();
    return true;
  }
}
