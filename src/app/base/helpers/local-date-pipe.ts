import { Pipe, type PipeTransform } from '@angular/core';
import { format } from 'date-fns/format';
import { vi } from 'date-fns/locale/vi';
import { type DateValue, isValidDate, readDate } from './date-helpers';

/** A date by a pattern of date-fns ("EEE", "p" for the time), in the page's language. */
export function formatLocal(date: DateValue, pattern: string): string {
  const isVietnamese = document.documentElement.lang === 'vi';
  return isValidDate(date) ? format(readDate(date), pattern, isVietnamese ? { locale: vi } : {}) : '';
}

/** Does what Angular's `date` does, whose code would weigh on the first screen. */
@Pipe({ name: 'localDate' })
export class LocalDatePipe implements PipeTransform {
  transform(date: DateValue, pattern: string): string {
    return formatLocal(date, pattern);
  }
}
