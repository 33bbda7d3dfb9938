import type { AbstractControl, ValidatorFn } from '@angular/forms';

/** Also true for blank text and for an empty list. */
export function isMissing(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() === '';
  return value === null || value === undefined || (Array.isArray(value) && value.length === 0);
}

export const requiredValidator: ValidatorFn = ({ value }) => (isMissing(value) ? { required: true } : null);

/** For texts and lists. Unlike Angular's own validator, it also fails for empty ones. */
export function minLengthValidator(n: number, message = `Length must be at least ${String(n)}`): ValidatorFn {
  return ({ value }) => (lengthOf(value) < n ? { length: { message } } : null);
}

/** Fails while the predicate is true. */
export function predicateValidator<T>(predicate: (value: T) => boolean, message: string, key = 'Failed') {
  return ({ value }: AbstractControl<T>) => (predicate(value) ? { [key]: { message } } : null);
}

/** Accepts what the practice has on record; anything else is up to `validator`. */
export function unlessOnRecord(isOnRecord: (text: string) => boolean, validator: ValidatorFn): ValidatorFn {
  return (control: AbstractControl<string>) => (isOnRecord(control.value) ? null : validator(control));
}

/** Counts only digits. */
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
