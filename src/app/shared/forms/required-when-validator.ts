import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { ConditionalValidator } from './conditional-validator';
import { isMissing } from './control-validators';

/** Validates a form group: one of its controls must be filled in while a condition holds. */
export class RequiredWhenValidator {
  static requiredWhen(
    condition: () => boolean,
    control: AbstractControl<unknown>,
    message = 'This field is required',
  ): ValidatorFn {
    return ConditionalValidator.failWhen(() => condition() && isMissing(control.value), control, message);
  }
}
