import type { AbstractControl, ValidatorFn } from '@angular/forms';
import { isSameDay } from 'date-fns/isSameDay';
import { type DateValue, isValidDate, readDate } from '../../base/helpers/date-helpers';
import { FormValidator } from './form-validator';

type DateControl = AbstractControl<DateValue>;
type DateRangeOption = 'range' | 'rangeEquals' | 'sameDate';

/** Validates the order of two dates. With `required`, neither can be given without the other. */
export class DateRangeValidator extends FormValidator {
  constructor(
    readonly validationOption: DateRangeOption,
    readonly start: DateControl,
    readonly end: DateControl,
    readonly required: boolean,
    readonly startDateErrorMessage: string,
    readonly endDateErrorMessage: string,
    readonly condition: () => boolean = () => true,
  ) {
    super();
    this.setControls(start, end);
  }

  /** @uncalled */
  static range(
    start: DateControl,
    end: DateControl,
    required = false,
    startMessage = 'Start date should be before end date',
    endMessage = 'End date should be after start date',
  ): ValidatorFn {
    return new DateRangeValidator('range', start, end, required, startMessage, endMessage).getValidatorFn();
  }

  /** @uncalled */
  static endDateMustBeSameDateWithStartDate(
    start: DateControl,
    end: DateControl,
    required = false,
    startMessage = 'Start date should be same date with end date',
    endMessage = 'End date should be same date with start date',
  ): ValidatorFn {
    return new DateRangeValidator('sameDate', start, end, required, startMessage, endMessage).getValidatorFn();
  }

  static rangeOrEquals(
    start: DateControl,
    end: DateControl,
    required = false,
    startMessage = 'Start date should be on or before end date',
    endMessage = 'End date should be on or after start date',
  ): ValidatorFn {
    return new DateRangeValidator('rangeEquals', start, end, required, startMessage, endMessage).getValidatorFn();
  }

  /** @uncalled */
  static rangeOrEqualsWhen(
    condition: () => boolean,
    start: DateControl,
    end: DateControl,
    required = false,
    startMessage = 'Start date should be before end date',
    endMessage = 'End date should be after start date',
  ): ValidatorFn {
    return new DateRangeValidator(
      'rangeEquals',
      start,
      end,
      required,
      startMessage,
      endMessage,
      condition,
    ).getValidatorFn();
  }

  protected override getValidationErrors(control: AbstractControl): string | null {
    if (!this.condition()) return null;
    const message = control === this.start ? this.startDateErrorMessage : this.endDateErrorMessage;
    const { value: start } = this.start;
    const { value: end } = this.end;
    if (!start || !end) return this.required && !control.value && (start || end) ? message : null;
    if (!isValidDate(start) || !isValidDate(end) || this.areInOrder(readDate(start), readDate(end))) return null;
    const hasOwnMessage = control === this.start && (control.hasError('dateMin') || control.hasError('dateMinToday'));
    return hasOwnMessage ? null : message;
  }

  private areInOrder(start: Date, end: Date): boolean {
    if (this.validationOption === 'sameDate') return isSameDay(start, end);
    return this.validationOption === 'range' ? start < end : start <= end;
  }
}
