import { Pipe, type PipeTransform } from '@angular/core';
import { format } from 'date-fns/format';
import { vi } from 'date-fns/locale/vi';
import { type DateValue, isValidDate, readDate } from './date-helpers';

/** Formats a date by a pattern of date-fns ("EEE", or "p" for the time), in the page's language. */
export function formatLocal(date: DateValue, pattern: string): string {
  const isVietnamese = document.documentElement.lang === 'vi';
  return isValidDate(date) ? format(readDate(date), pattern, isVietnamese ? { locale: vi } : {}) : '';
}

/**
 * Replaces Angular's `date` pipe, which is too large for the first screen. Not pure, because the language and the time
 * zone may change while the page is open.
 */
@Pipe({ name: 'localDate', pure: false })
export class LocalDatePipe implements PipeTransform {
  private shown: readonly unknown[] = [];
  private text = '';

  transform(date: DateValue, pattern: string): string {
    const offset = new Date(date ?? 0).getTimezoneOffset(); // the name of the time zone would take a thousand times longer
    const wanted = [date, pattern, document.documentElement.lang, offset];
    if (wanted.some((value, at) => value !== this.shown[at])) {
      this.shown = wanted;
      this.text = formatLocal(date, pattern);
    }
    return this.text;
  }
}
