import type { TranslateService } from '@ngx-translate/core';
import { passwordPair } from '../../../shared/forms/password-pair';

/** The new password of somebody who is signed in. */
export class ChangePasswordFormModel {
  readonly formGroup;
  readonly controls;

  constructor(translate: TranslateService) {
    this.formGroup = passwordPair('newPassword', translate.instant('app.PASSWORD_NOT_MATCH') as string);
    this.controls = this.formGroup.controls;
  }
}
