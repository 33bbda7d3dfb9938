import { passwordPair } from '../../../shared/forms/password-pair';

/** The new password of somebody who has forgotten the old one. */
export class ResetPasswordFormModel {
  readonly formGroup = passwordPair('password', 'app.PASSWORD_NOT_MATCH');
  readonly controls = this.formGroup.controls;
}
