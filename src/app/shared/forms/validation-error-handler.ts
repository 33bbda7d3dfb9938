import { Injectable } from '@angular/core';
import type { ValidationErrors } from '@angular/forms';

interface Limits {
  requiredLength?: number;
  max?: number;
  min?: number;
}

/** Texts for Angular's own errors. Only the first one that applies is shown. */
const frameworkTexts: readonly (readonly [key: string, text: (error: Limits) => string])[] = [
  ['required', () => 'This field is required'],
  ['pattern', () => 'Invalid format'],
  ['email', () => 'Invalid email format'],
  ['minlength', ({ requiredLength }) => `Length must be at least ${String(requiredLength)} characters`],
  ['maxlength', ({ requiredLength }) => `Length must be less than or equal to ${String(requiredLength)} characters`],
  ['max', ({ max }) => `Must be less than or equal to ${String(max)}`],
  ['min', ({ min }) => `Must be greater than or equal to ${String(min)}`],
];

/** Makes the text to show for a field's errors. */
@Injectable({ providedIn: 'root' })
export class ValidationErrorHandler {
  getMessage(errors: ValidationErrors | null | undefined, fallback = 'Invalid'): string {
    if (!errors) return fallback;
    const [key, getText] = frameworkTexts.find(([name]) => errors[name]) ?? [];
    return key && getText ? getText(errors[key] as Limits) : (this.getMessageForCustomErrors(errors) ?? fallback);
  }

  getMessageForCustomErrors(errors: ValidationErrors): string | null {
    const messages = Object.values(errors).map((error: { message?: string } | null) => error?.message);
    return messages.filter(Boolean).join(' ').trim() || null;
  }
}
