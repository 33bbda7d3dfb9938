import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { FormValidator } from './form-validator';

/** Validates a form group: whether one of its controls is wrong depends on `condition`. */
export class ConditionalValidator extends FormValidator {
  constructor(
    readonly condition: () => boolean,
    readonly message: string,
    readonly failOnConditionMet: boolean,
  ) {
    super();
  }

  static failWhen(condition: () => boolean, control: AbstractControl, message: string, id?: string): ValidatorFn {
    const validator = new ConditionalValidator(condition, message, true);
    validator.setControls(control);
    validator.id = id ?? validator.id;
    return validator.getValidatorFn();
  }

  protected override getValidationErrors(): string | null {
    return this.condition() === this.failOnConditionMet ? this.message : null;
  }
}
