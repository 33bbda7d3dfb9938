import { Pipe, type PipeTransform } from '@angular/core';
import { format } from 'date-fns/format';
import { vi } from 'date-fns/locale/vi';
import { type DateValue, isValidDate, readDate } from './date-helpers';

/** A date by a pattern of date-fns ("EEE", "p" for the time), in the page's language. */
export function formatLocal(date: DateValue, pattern: string): string {
  const isVietnamese = document.documentElement.lang === 'vi';
  return isValidDate(date) ? format(readDate(date), pattern, isVietnamese ? { locale: vi } : {}) : '';
}

/**
 * Does what Angular's `date` does, whose code would weigh on the first screen. Not pure: the language may change while the
 * page is open, or come only then.
 */
@Pipe({ name: 'localDate', pure: false })
export class LocalDatePipe implements PipeTransform {
  private shown: readonly unknown[] = [];
  private text = '';

  transform(date: DateValue, pattern: string): string {
    const wanted = [date, pattern, document.documentElement.lang];
    if (wanted.some((value, at) => value !== this.shown[at])) {
      this.shown = wanted;
      this.text = formatLocal(date, pattern);
    }
    return this.text;
  }
}
