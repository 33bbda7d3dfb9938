import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { ConditionalValidator } from './conditional-validator';
import { isMissing } from './control-validators';

/** Also true for a list's entry for "none". */
export function isNotChosen(value: unknown): boolean {
  return isMissing(value) || [0, false, -1, '-1', 'None', 'none'].includes(value as string | number | boolean);
}

/** Validates a form group: one of its controls needs a choice while a condition holds. */
export class RequiredOptionWhenValidator {
  static requiredWhen(
    condition: () => boolean,
    control: AbstractControl<unknown>,
    message = 'This field is required',
  ): ValidatorFn {
    return ConditionalValidator.failWhen(() => condition() && isNotChosen(control.value), control, message);
  }
}
