import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

/**
 * A validator with a message. Without `controls` it checks the control that it is attached to. With them it is attached
 * to their group, and marks those that the patient has to correct.
 */
export abstract class FormValidator {
  private static created = 0;
  /** The key of its errors. */
  id = `rule-${String(++FormValidator.created)}`;
  controls: readonly AbstractControl[] = [];

  setControls(...controls: AbstractControl[]): void {
    this.controls = controls;
  }

  getValidatorFn(): ValidatorFn {
    return (control) => this.validate(control);
  }

  validate(host: AbstractControl): ValidationErrors | null {
    if (this.controls.length === 0) return this.doValidate(host);
    for (const control of this.controls) writeError(control, this.id, this.doValidate(control)?.[this.id]);
    return null;
  }

  doValidate(control: AbstractControl): ValidationErrors | null {
    const message = this.getValidationErrors(control);
    return message === null ? null : { [this.id]: { message } };
  }

  /** The message, or null when all is well. */
  protected abstract getValidationErrors(control: AbstractControl): string | null;
}

/** Sets one entry of a control's errors, or removes it; the others belong to other validators. */
export function writeError(control: AbstractControl, key: string, entry: unknown): void {
  const { [key]: previous, ...errors } = (control.errors ?? {}) as Record<string, unknown>;
  if (entry === previous) return;
  if (entry !== undefined) errors[key] = entry;
  control.setErrors(Object.keys(errors).length > 0 ? errors : null);
}
