import type { ValidatorFn } from '@angular/forms';
import { PatternValidator } from './pattern-validator';

/** Finds typing errors, not whether the address exists. */
const emailPattern = /^[^\s@,;<>]+@([\p{L}\d-]+\.)+[\p{L}\d-]{2,}$/u;

export class EmailValidator {
  static create(message = 'Invalid email format'): ValidatorFn {
    return PatternValidator.create(message, emailPattern);
  }
}
