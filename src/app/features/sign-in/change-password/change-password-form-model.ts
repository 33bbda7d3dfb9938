import type { TranslateService } from '@ngx-translate/core';
import { passwordPair } from '../../../shared/forms/password-pair';

export class ChangePasswordFormModel {
  readonly formGroup;
  readonly controls;

  constructor(translate: TranslateService) {
    this.formGroup = passwordPair('newPassword', translate.instant('app.PASSWORD_NOT_MATCH') as string);
    this.controls = this.formGroup.controls;
  }
}
