import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { FormValidator } from './form-validator';

/** Fails for text that doesn't match the pattern. An empty field passes. */
export class PatternValidator extends FormValidator {
  constructor(
    readonly message: string,
    readonly pattern: RegExp,
  ) {
    super();
  }

  static create(message: string, pattern: RegExp): ValidatorFn {
    return new PatternValidator(message, pattern).getValidatorFn();
  }

  protected override getValidationErrors({ value }: AbstractControl<string | null>): string | null {
    return !value || this.pattern.test(value) ? null : this.message;
  }
}
