import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { ConditionalValidator } from './conditional-validator';
import { isMissing } from './control-validators';

/** Lists have an entry for "none", which is no choice where one is needed. */
export function isNotChosen(value: unknown): boolean {
  return isMissing(value) || [0, false, -1, '-1', 'None', 'none'].includes(value as string | number | boolean);
}

/** For a group: something must be chosen in one of its controls while a condition holds. */
export class RequiredOptionWhenValidator {
  static requiredWhen(
    condition: () => boolean,
    control: AbstractControl<unknown>,
    message = 'This field is required',
  ): ValidatorFn {
    return ConditionalValidator.failWhen(() => condition() && isNotChosen(control.value), control, message);
  }
}
