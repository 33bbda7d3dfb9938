import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { endOfMonth } from 'date-fns/endOfMonth';
import { FormValidator } from '../../../shared/forms/form-validator';
import { PatternValidator } from '../../../shared/forms/pattern-validator';
import { readCardExpiry } from './card-expiry';

/** For an expiry as "MMYY": a card is valid until the end of that month. */
export class CardNotExpiredValidator extends FormValidator {
  constructor(readonly message = 'Credit card must not be expired') {
    super();
  }

  static create(message?: string): ValidatorFn {
    return new CardNotExpiredValidator(message).getValidatorFn();
  }

  protected override getValidationErrors({ value }: AbstractControl<string | null>): string | null {
    return !value || isGood(value) ? null : this.message;
  }
}

/** False also for a text that can't be read. */
function isGood(expiry: string): boolean {
  return expiry.length === 4 && new Date() <= endOfMonth(readCardExpiry(expiry));
}

export const addressPattern = /^[\w\s#'.,/-]*$/;
export const cityPattern = /^[\w\s'.-]*$/;

export class AddressValidator {
  static create(message = 'Address contains invalid characters'): ValidatorFn {
    return PatternValidator.create(message, addressPattern);
  }
}

export class CityValidator {
  static create(message = 'City contains invalid characters'): ValidatorFn {
    return PatternValidator.create(message, cityPattern);
  }
}

/** Requires the blank in a Canadian postal code, as the card processor does. */
export class ZipCodeValidator {
  static create(
    message = 'Invalid format:  Must be either a 5 digit US zipcode or a 7 digit Canadian postal code',
  ): ValidatorFn {
    return PatternValidator.create(message, /^(\d{5}|[a-z]\d[a-z]\s\d[a-z]\d)$/i);
  }
}
