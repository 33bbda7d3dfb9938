import { FormControl, type ValidatorFn } from '@angular/forms';

/** A field for text, which is never null. */
export function textControl(value: string | null | undefined, ...validators: ValidatorFn[]): FormControl<string> {
  return new FormControl(value ?? '', { nonNullable: true, validators });
}
