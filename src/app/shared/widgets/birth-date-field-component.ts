/*
 * Combines a labelled field, a date picker and a hint on the order of the date. The form control
 * passes straight through to the picker, and this component adds no validators of its own, so the
 * rules for a valid date belong to whoever makes the control. The two limits only bound what the
 * picker offers.
 */
import { Component, input, viewChild } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { displayDateFormat, formatApiDate } from '../../base/helpers/date-formats';
import { startOfYesterday } from '../../base/helpers/date-helpers';
import { earliestBirthDate } from '../forms/birth-date-validators';
import { DatePickerComponent } from './date-picker-component';
import { FieldComponent } from './field-component';

/** The control's value is text (2000-01-31). */
@Component({
  selector: 'kpt-birth-date-field',
  imports: [DatePickerComponent, FieldComponent, TranslatePipe],
  template: `
    <kpt-field required [label]="label()" [refused]="refused()">
      <kpt-date-picker
        dateFormat="MM/DD/YYYY"
        placeholder="mm/dd/yyyy"
        returnFormat="iso8601"
        defaultSelection="2000-01-01"
        [control]="control()"
        [dateWheels]="dateWheels"
        [min]="earliestString"
        [max]="yesterdayString"
      />
      <p class="muted">{{ 'account-setup.DATE_ORDER' | translate }}</p>
    </kpt-field>
  `,
  styles: ':host(:first-child) > kpt-field { margin-top: 0; }',
})
export class BirthDateFieldComponent {
  readonly label = input.required<string>();
  readonly control = input.required<FormControl>();
  readonly refused = input(false);

  protected readonly earliestString = earliestBirthDate;
  /**
   * Worked out once, when the field is created: a field created on the 10th allows days up to the
   * 9th, and keeps that limit while it is open.
   */
  protected readonly yesterdayString = formatApiDate(startOfYesterday());
  protected readonly dateWheels = displayDateFormat;
  /**
   * Exists only once the view is rendered; calling `setFocus` before that throws.
   */
  private readonly picker = viewChild.required(DatePickerComponent);

  /** Opens the picker. */
  setFocus(): Promise<void> {
    return this.picker().setFocus();
  }
}
