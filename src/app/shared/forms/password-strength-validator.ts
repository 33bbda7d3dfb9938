import type { ValidatorFn } from '@angular/forms';
import { PatternValidator } from './pattern-validator';
import { passwordStrengthPattern } from './validation-patterns';

export class PasswordStrengthValidator {
  static create(message = 'Your password is not strong enough'): ValidatorFn {
    return PatternValidator.create(message, passwordStrengthPattern);
  }
}
