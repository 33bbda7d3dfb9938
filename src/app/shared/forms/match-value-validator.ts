import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { ConditionalValidator } from './conditional-validator';

/** For a group: what is typed a second time must be the same. */
export class MatchValueValidator {
  static create(
    origin: AbstractControl<unknown>,
    confirmation: AbstractControl<unknown>,
    message = 'Value should be matched',
  ): ValidatorFn {
    const differ = () => Boolean(origin.value && confirmation.value) && origin.value !== confirmation.value;
    return ConditionalValidator.failWhen(differ, confirmation, message);
  }
}
