import { FormGroup, Validators } from '@angular/forms';
import { requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { textControl } from '../../../shared/forms/text-control';

export class ResetPasswordRequestFormModel {
  readonly controls = {
    userName: textControl('', requiredValidator, Validators.maxLength(80)),
    email: textControl('', requiredValidator, Validators.maxLength(320), EmailValidator.create()),
  };
  readonly formGroup = new FormGroup(this.controls);
}
