import type { AbstractControl, FormGroup } from '@angular/forms';

/** Writes each field of a record into the control of its name. */
export function patchFormValues(group: FormGroup, record: object | null | undefined): void {
  if (record) group.patchValue(record);
}

export function patchControlValue<T>(control: AbstractControl<T>, value: T): void {
  control.patchValue(value);
}
