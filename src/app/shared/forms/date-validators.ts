import type { ValidatorFn } from '@angular/forms';
import { displayDateFormat, formatDate } from '../../base/helpers/date-formats';
import { type DateValue, readDate } from '../../base/helpers/date-helpers';

/** The earliest and the latest date that the services can store. */
export const defaultMinDate = '1753-01-01';
export const defaultMaxDate = '9999-12-31';

// A bound without a time means the start of that day. Values that can't be read as dates pass.

export function minDateValidator(min: Date | string = defaultMinDate, message = ''): ValidatorFn {
  const entry = { message: message || `The minimum date is ${formatDate(min, displayDateFormat)}`, min };
  return ({ value }) => (readDate(value as DateValue) < readDate(min) ? { dateMin: entry } : null);
}

export function maxDateValidator(max: Date | string = defaultMaxDate): ValidatorFn {
  const entry = { message: `The maximum date is ${formatDate(max, displayDateFormat)}`, max };
  return ({ value }) => (readDate(value as DateValue) > readDate(max) ? { dateMax: entry } : null);
}
