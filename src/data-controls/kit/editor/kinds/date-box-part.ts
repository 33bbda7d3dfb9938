/*
 * Takes a date, a time or both, typed into a field or picked from a popup, and reports it as a
 * `Date` or null. The control's value is read into `dateTimeValue` and shown by `pattern`; typed
 * text is parsed with the same pattern, so the two directions must stay in step. A pick rests in
 * `picked` until `applyPicked` hands it over through `apply`, while typed text goes through
 * `report`, which checks it first. Both ways use `refuse` to set or clear the error before they
 * call `tellChange`.
 */
import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { IonInput } from '@ionic/angular/ion-input';
import { startOfDay } from 'date-fns/startOfDay';
import { formatDate } from '../../../../app/base/helpers/date-formats';
import { type DateValue, isValidDate, readDate } from '../../../../app/base/helpers/date-helpers';
import { InputMaskDirective } from '../../../../app/shared/widgets/input-mask-directive';
import { AttributesDirective } from '../../attributes-directive';
import { ButtonComponent } from '../../button-component';
import { KitIconComponent } from '../../kit-icon-component';
import { PopupDirective } from '../../popup-directive';
import { dateMask, parseDate, readControlDate } from '../date-text';
import { TypedPart } from './typed-part';

type DateType = 'date' | 'datetime' | 'time';

const displayFormats: Readonly<Record<DateType, string>> = {
  date: 'MM/DD/YYYY',
  datetime: 'MM/DD/YYYY hh:mm a',
  time: 'hh:mm a',
};
/** In pixels: in a narrower field the date is cut off. */
const minWidths: Readonly<Record<DateType, number>> = { date: 140, datetime: 240, time: 140 };
/** The formats in which the browser's native pickers and Ionic's calendar write dates. */
const browserFormats: Readonly<Record<DateType, string>> = {
  date: 'YYYY-MM-DD',
  datetime: "YYYY-MM-DD'T'HH:mm",
  time: 'HH:mm',
};
/**
 * Minutes beyond 59 roll over into hours, so index 47 gives 1410 minutes, which is 23:30. Only the
 * time of day is meant to be shown; the day is arbitrary.
 */
const halfHours = Array.from({ length: 48 }, (_, i) => new Date(2000, 0, 1, 0, i * 30));

/** A date, a time or both. */
@Component({
  selector: 'kpt-date-box',
  imports: [
    AttributesDirective,
    ButtonComponent,
    InputMaskDirective,
    IonDatetime,
    IonInput,
    KitIconComponent,
    PopupDirective,
    ReactiveFormsModule,
  ],
  templateUrl: './date-box-part.html',
  host: { '[style.minWidth.px]': 'dateWidthCached()' },
})
export class DateBoxPart extends TypedPart {
  readonly type = input<DateType>('date');
  readonly minDate = input<DateValue>();
  readonly maxDate = input<DateValue>();
  /** The days that the calendar offers. Typed dates aren't limited by them. */
  readonly dateRange = input<{ min?: DateValue; max?: DateValue }>();
  readonly dateOutputFormat = input<string>();
  readonly dateBoxDisplayFormat = input<string>();
  readonly dateBoxApplyValueMode = input<'useButtons' | 'instantly'>('useButtons');
  readonly datePickerType = input<'calendar' | 'list' | 'native' | 'rollers'>('calendar');
  readonly openOnFieldClick = input(false);
  readonly showClearButton = input(false);
  /** The host's own words for a typed date outside `minDate` and `maxDate`. */
  readonly outOfRangeMessage = input<string>();

  protected readonly isNative = computed(() => this.datePickerType() === 'native');
  /**
   * The list is built from times of day, so "list" has an effect only when the type is "time".
   */
  protected readonly isList = computed(() => this.datePickerType() === 'list' && this.type() === 'time');
  /**
   * The browser's input type and Ionic's presentation spell the combined type differently, hence
   * two mappings.
   */
  protected readonly nativeType = computed(() => (this.type() === 'datetime' ? 'datetime-local' : this.type()));
  protected readonly presentation = computed(() => (this.type() === 'datetime' ? 'date-time' : this.type()));
  protected readonly mask = computed(() => (this.isNative() ? null : dateMask(this.pattern())));
  protected readonly times = computed(() => halfHours.map((time) => formatDate(time, this.pattern())));
  protected readonly dateWidthCached = computed(() => minWidths[this.type()]);
  protected readonly earliest = computed(
    () => formatDate(this.minDate() ?? this.dateRange()?.min, "YYYY-MM-DD'T'HH:mm") || undefined,
  );
  /**
   * Without a limit the calendar would end with the current year, which is Ionic's default, so the
   * last day a century ahead stands in: in 2030 that is 2130-12-31.
   */
  protected readonly latest = computed(
    () =>
      formatDate(this.maxDate() ?? this.dateRange()?.max, "YYYY-MM-DD'T'HH:mm") ||
      `${String(new Date().getFullYear() + 100)}-12-31T23:59`,
  );
  protected readonly isOpen = signal(false);
  /** The date chosen in the calendar, perhaps not yet confirmed. */
  protected readonly picked = linkedSignal<string>(() => {
    // Read only to depend on it: each opening or closing resets the pick to the control's date, or
    // to now if there is none, so an unconfirmed pick is dropped.
    this.isOpen();
    return formatDate(this.dateTimeValue() ?? new Date(), "YYYY-MM-DD'T'HH:mm");
  });

  private readonly dateTimeValue = computed(() => readControlDate(this.value(), this.dateOutputFormat()));
  private readonly pattern = computed(() => {
    // A native input accepts only the browser's own format, so the host's display format is
    // ignored there.
    if (this.isNative()) return browserFormats[this.type()];
    return this.dateBoxDisplayFormat() ?? displayFormats[this.type()];
  });

  protected open(): void {
    if (!this.disabled() && !this.readOnly() && !this.isNative()) this.isOpen.set(true);
  }

  protected pick(value: unknown): void {
    // Ionic can also give null or a list of dates, which are ignored.
    if (typeof value !== 'string') return;
    this.picked.set(value);
    // A day is complete with one choice and closes the popup. With a time it stays open, because
    // hours and minutes are chosen one after the other.
    if (this.dateBoxApplyValueMode() === 'instantly') this.applyPicked(this.type() !== 'date');
  }

  protected apply(date: Date | null, staysOpen = false): void {
    this.isOpen.set(staysOpen);
    // Clears the complaint about an earlier typed text, which this date replaces.
    this.refuse(null);
    this.tellChange(date);
  }

  /** Reports the picked date. Drops the time if only a day is asked for. */
  protected applyPicked(staysOpen = false): void {
    const date = readDate(this.picked());
    this.apply(this.type() === 'date' ? startOfDay(date) : date, staysOpen);
  }

  protected dateBoxFocusOut(event: Event): void {
    this.complete(event);
    this.isTyping.set(false);
  }

  /** Reports only when the field is left or Enter is pressed: a half-typed date is no value. */
  protected override report(event?: Event): void {
    if (!event) return;
    const text = this.field.value;
    // Text that still reads like the last told value is neither checked nor reported, so leaving
    // the field untouched causes no change and no complaint about a value the host set itself.
    const isNew = text !== this.toText(this.told);
    const date = this.toValue(text);
    const problem = isNew ? this.findProblem(text, date) : null;
    this.refuse(problem);
    if (isNew && !problem) this.tellChange(date, event);
  }

  protected override toText(value: unknown): string {
    return formatDate(readControlDate(value, this.dateOutputFormat()), this.pattern());
  }

  protected override toValue(text: string): Date | null {
    return parseDate(text, this.pattern(), this.dateTimeValue() ?? undefined);
  }

  private refuse(problem: string | null): void {
    this.refused.emit(problem);
    this.isRefused.set(problem !== null);
  }

  private findProblem(text: string, date: Date | null): string | null {
    // An empty text without a date passes, so clearing the field is a valid change to null.
    if (text && !date) return 'Value must be a date or time';
    return this.isOutOfRange(date) ? this.outOfRangeMessage() || 'Value is out of range' : null;
  }

  /**
   * Dates are compared as text, which works because the year comes first and each part is padded
   * with zeros. For a plain date the time is left out: with a minimum of 2024-03-05 14:00, the
   * typed day 03/05/2024 is accepted. The other types compare day and time down to the minute.
   * Both limits are inclusive, and a missing or invalid one doesn't restrict.
   */
  private isOutOfRange(date: Date | null): boolean {
    if (!date) return false;
    const [min, max] = [this.minDate(), this.maxDate()];
    const isDay = this.type() === 'date';
    const toComparable = (value: DateValue) => formatDate(value, isDay ? 'YYYY-MM-DD' : "YYYY-MM-DD'T'HH:mm");
    return (
      (isValidDate(min) && toComparable(date) < toComparable(min)) ||
      (isValidDate(max) && toComparable(date) > toComparable(max))
    );
  }
}
