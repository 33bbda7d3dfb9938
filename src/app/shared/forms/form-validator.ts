import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

/**
 * A rule with a message. Alone it reports on the control that it is attached to. With controls of its own it sits on
 * their group and writes its message on those that the person has to correct.
 */
export abstract class FormValidator {
  private static created = 0;
  /** The error key; no two rules share one unless they are told to. */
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

/** Sets one entry of a control's errors, or removes it; the others belong to other rules. */
export function writeError(control: AbstractControl, key: string, entry: unknown): void {
  const { [key]: previous, ...errors } = (control.errors ?? {}) as Record<string, unknown>;
  if (entry === previous) return;
  if (entry !== undefined) errors[key] = entry;
  control.setErrors(Object.keys(errors).length > 0 ? errors : null);
}
