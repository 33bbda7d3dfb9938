/*
 * Holds the fields of the appointment search with their limits and defaults. The limits are worked
 * out once, at construction, and both date fields use them. A subscription lets the end follow a
 * start that passes it, while the group validator reports a start and end in the wrong order.
 */
import { FormControl, FormGroup } from '@angular/forms';
import { addDays } from 'date-fns/addDays';
import { addYears } from 'date-fns/addYears';
import { min } from 'date-fns/min';
import { distinctUntilChanged } from 'rxjs';
import {
  type DateValue,
  isAfter,
  readDate,
  startOfTomorrow,
  startOfYesterday,
} from '../../../base/helpers/date-helpers';
import { minLengthValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { DateRangeValidator } from '../../../shared/forms/date-range-validator';
import { maxDateValidator, minDateValidator } from '../../../shared/forms/date-validators';
import type { SlotSearch } from '../list/slot-search';

export class RequestAppointmentFormModel {
  readonly minDate = startOfTomorrow();
  /**
   * A year from yesterday, so the last day falls just short of a year from today.
   */
  readonly maxDate = addYears(startOfYesterday(), 1);

  /**
   * Declared after minDate and maxDate, which the date fields read while they are being
   * initialized.
   */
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

  constructor() {
    const { startDate, endDate } = this.controls;
    // A start after the end moves the end along. Enabling the form emits the same start again.
    startDate.valueChanges.pipe(distinctUntilChanged()).subscribe((start) => {
      // Keeps the proposed length of two days after the start, but not beyond maxDate: a start one
      // day before maxDate would give an end one day past it, so maxDate is taken. An end on the
      // start is left alone.
      if (isAfter(start, endDate.value)) endDate.setValue(min([addDays(readDate(start), 2), this.maxDate]));
    });
  }
}
