/*
 * Shows a control's date as text on a button and lets the user change it in a modal calendar. A
 * click runs `setFocus`, which awaits `pick`; the chosen date then goes through `change` to the
 * control, as a date or as text. The control is reported as touched when the dialog has closed, or
 * when the button loses focus while no dialog is running.
 */
import { Component, computed, inject, input } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { calendarOutline } from 'ionicons/icons';
import { Overlays } from '../../base/feedback/overlays';
import { formatApiDate, formatDate } from '../../base/helpers/date-formats';
import type { DateValue } from '../../base/helpers/date-helpers';
import { exclusive } from '../../base/helpers/exclusive';
import { ControlDirective } from './control-directive';
import { FieldComponent } from './field-component';
import { ValueWidget } from './value-widget';

/** A day, or with the format "MM/YY" a month, chosen in a calendar. */
@Component({
  selector: 'kpt-date-picker',
  imports: [IonIcon, TranslatePipe],
  hostDirectives: [{ directive: ControlDirective, inputs: ['formControl: control'] }],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: DatePickerComponent, multi: true }],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [disabled]="isDisabled()"
      (click)="setFocus()"
      (blur)="setFocus.isRunning() || reportTouch()"
    >
      <span [class.muted]="!text()">{{ text() || (placeholder() | translate) }}</span>
      <ion-icon [icon]="icons.calendarOutline" aria-hidden="true" />
    </button>
  `,
})
export class DatePickerComponent extends ValueWidget<DateValue> {
  readonly dateFormat = input('MM/DD/YYYY');
  /** Where the picker opens when nothing is chosen yet. */
  readonly defaultSelection = input<DateValue>();
  readonly min = input<DateValue>();
  readonly max = input<DateValue>();
  /** Wheels in place of the calendar, for days long past. */
  readonly dateWheels = input<string>();
  /** "iso8601" gives the control a text (2000-01-31), otherwise it gets the date. */
  readonly returnFormat = input<string>();

  /**
   * Also tells `pick` whether there is a value to start from: an empty text makes it use
   * `defaultSelection`.
   */
  protected readonly text = computed(() => formatDate(this.value(), this.dateFormat()));
  /**
   * Optional, since the picker can stand outside a field; the dialog's heading is then the
   * placeholder.
   */
  private readonly field = inject(FieldComponent, { optional: true });
  private readonly overlays = inject(Overlays);
  protected readonly icons = { calendarOutline };

  /** Opens the picker. */
  readonly setFocus = exclusive(async () => {
    // Other code can call this without the button, so the disabled state is checked here too.
    // `finally` reports the touch even if the dialog closes without a date or fails.
    if (!this.isDisabled()) await this.pick().finally(this.reportTouch);
  });

  private async pick(): Promise<void> {
    // The calendar's code is loaded when the picker is first opened. "MM/YY" has no "D", so it
    // asks for month and year; "MM/DD/YYYY" asks for a day.
    const date = await this.overlays.openModal<Date>(
      () => import('./calendar-component').then((file) => file.CalendarComponent),
      {
        heading: this.field?.label() ?? this.placeholder(),
        start: this.text() ? this.value() : this.defaultSelection(),
        min: this.min(),
        max: this.max(),
        presentation: this.dateFormat().includes('D') ? 'date' : 'month-year',
        preferWheel: Boolean(this.dateWheels()),
      },
    );
    // Closing without a date leaves the control's value as it was.
    if (date) this.change(this.returnFormat() === 'iso8601' ? formatApiDate(date) : date);
  }
}
