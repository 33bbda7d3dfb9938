import { passwordPair } from '../../../shared/forms/password-pair';

export class ResetPasswordFormModel {
  readonly formGroup = passwordPair('password', 'app.PASSWORD_NOT_MATCH');
  readonly controls = this.formGroup.controls;
}
