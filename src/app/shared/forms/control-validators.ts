import type { AbstractControl, ValidatorFn } from '@angular/forms';

/** Blank text is missing too, and so is an empty list. */
export function isMissing(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() === '';
  return value === null || value === undefined || (Array.isArray(value) && value.length === 0);
}

export const requiredValidator: ValidatorFn = ({ value }) => (isMissing(value) ? { required: true } : null);

/** For texts and lists. An empty one fails. */
export function minLengthValidator(n: number, message = `Length must be at least ${String(n)}`): ValidatorFn {
  return ({ value }) => (lengthOf(value) < n ? { length: { message } } : null);
}

/** Fails while the predicate is true. */
export function predicateValidator<T>(predicate: (value: T) => boolean, message: string, key = 'Failed') {
  return ({ value }: AbstractControl<T>) => (predicate(value) ? { [key]: { message } } : null);
}

/** What the practice has on record stays as it is; the validator judges what was typed. */
export function unlessOnRecord(isOnRecord: (text: string) => boolean, validator: ValidatorFn): ValidatorFn {
  return (control: AbstractControl<string>) => (isOnRecord(control.value) ? null : validator(control));
}

/** Counts digits only, so that a mask may stand between them. */
export function digitMinValidator(n: number, required = false): ValidatorFn {
  return ({ value }) => {
    if (lengthOf(value) === 0) return required ? { required: { message: 'This field is required.' } } : null;
    const digits = String(value).replace(/\D/g, '').length;
    const passes = digits >= n || (digits === 0 && !required);
    return passes ? null : { digitMin: { message: `Length must be at least ${String(n)} digits` } };
  };
}

function lengthOf(value: unknown): number {
  return (value as ArrayLike<unknown> | null | undefined)?.length ?? 0;
}
