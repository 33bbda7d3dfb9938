import type { ValidatorFn } from '@angular/forms';
import { PatternValidator } from './pattern-validator';

/** Finds slips of the finger; whether the address exists only a mail can tell. */
const emailPattern = /^[^\s@,;<>]+@([\p{L}\d-]+\.)+[\p{L}\d-]{2,}$/u;

export class EmailValidator {
  static create(message = 'Invalid email format'): ValidatorFn {
    return PatternValidator.create(message, emailPattern);
  }
}
