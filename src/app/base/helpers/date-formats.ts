import { format } from 'date-fns/format';
import { lightFormat } from 'date-fns/lightFormat';
import { type DateValue, isValidDate, readDate } from './date-helpers';

/** Month name, day and year; a pattern for `formatDate`. */
export const displayDateFormat = 'MMMM D YYYY';

/** A date in English, by a pattern as pickers and forms write it ("MM/DD/YYYY"). No date gives no text. */
export function formatDate(date: DateValue, pattern: string): string {
  return isValidDate(date) ? format(readDate(date), pattern.replaceAll('Y', 'y').replaceAll('D', 'd')) : '';
}

/** By language: to make one takes a slow phone longer than the rest of a row. In UTC, as phones travel and these stay. */
const displayFormats = new Map<string, Intl.DateTimeFormat>();

/** A date in a list, in the words of the page's language. */
export function formatDisplayDate(date: DateValue): string {
  if (!isValidDate(date)) return '';
  const language = document.documentElement.lang || 'en';
  const display =
    displayFormats.get(language) ?? new Intl.DateTimeFormat(language, { dateStyle: 'medium', timeZone: 'UTC' });
  displayFormats.set(language, display);
  const day = readDate(date);
  return display.format(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()));
}

/** The day as the patient's record keeps it. */
export function formatApiDate(date: DateValue): string {
  return toText(date, 'yyyy-MM-dd');
}

/** The last month of a card, as the card service reads it: "0729" for July 2029. */
export function toCardExpiry(month: DateValue): string {
  return toText(month, 'MMyy');
}

/** Dates in requests: local time, without a zone. */
export const DateFormats = {
  schedulerCache: (date: DateValue) => toText(date, "yyyy-MM-dd'T'HH:mm:ss"),
  patientPortal: formatApiDate,
} as const;

function toText(date: DateValue, pattern: string): string {
  return isValidDate(date) ? lightFormat(readDate(date), pattern) : '';
}
