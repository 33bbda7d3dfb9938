import type { ValidatorFn } from '@angular/forms';
import { startOfYesterday } from '../../base/helpers/date-helpers';
import { requiredValidator } from './control-validators';
import { maxDateValidator, minDateValidator } from './date-validators';

export const earliestBirthDate = '1900-01-01';

export function birthDateValidators(): ValidatorFn[] {
  return [requiredValidator, minDateValidator(earliestBirthDate), maxDateValidator(startOfYesterday())];
}
