import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { ConditionalValidator } from './conditional-validator';

/** Validates a form group: `confirmation` must repeat what was typed in `origin`. */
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
