import { FormControl, FormGroup } from '@angular/forms';
import { addDays } from 'date-fns/addDays';
import { addYears } from 'date-fns/addYears';
import { type DateValue, startOfTomorrow, startOfYesterday } from '../../../base/helpers/date-helpers';
import { minLengthValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { DateRangeValidator } from '../../../shared/forms/date-range-validator';
import { maxDateValidator, minDateValidator } from '../../../shared/forms/date-validators';
import type { SlotSearch } from '../list/slot-search';

export class RequestAppointmentFormModel {
  readonly minDate = startOfTomorrow();
  readonly maxDate = addYears(startOfYesterday(), 1);

  readonly controls = {
    providerUids: new FormControl<string[]>([], {
      nonNullable: true,
      validators: minLengthValidator(1, 'Must select at least 1'),
    }),
    /** Empty: all facilities where the chosen providers work. */
    facilityUids: new FormControl<string[]>([], { nonNullable: true }),
    appointmentTypeId: new FormControl<SlotSearch['appointmentTypeId']>('', {
      nonNullable: true,
      validators: requiredValidator,
    }),
    startDate: new FormControl<DateValue>(this.minDate, [
      requiredValidator,
      minDateValidator(this.minDate),
      maxDateValidator(this.maxDate),
    ]),
    endDate: new FormControl<DateValue>(addDays(this.minDate, 2), [requiredValidator, maxDateValidator(this.maxDate)]),
  };
  readonly formGroup = new FormGroup(this.controls, {
    validators: DateRangeValidator.rangeOrEquals(this.controls.startDate, this.controls.endDate, true),
  });
}
