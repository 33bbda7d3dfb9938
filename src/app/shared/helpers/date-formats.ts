import { format } from 'date-fns/format';
import { lightFormat } from 'date-fns/lightFormat';
import { isValidDate } from './date-offset-helpers';
import { type DateValue, readDate } from './read-date';

/** Month name, day and year; a pattern for `formatDate`. */
export const displayDateFormat = 'MMMM D YYYY';

/** A date in English, by a pattern as pickers and forms write it ("MM/DD/YYYY"). No date gives no text. */
export function formatDate(date: DateValue, pattern: string): string {
  return isValidDate(date) ? format(readDate(date), pattern.replaceAll('Y', 'y').replaceAll('D', 'd')) : '';
}

/** A date in a list, in the words of the page's language. */
export function formatDisplayDate(date: DateValue): string {
  const language = document.documentElement.lang || 'en';
  return isValidDate(date) ? readDate(date).toLocaleDateString(language, { dateStyle: 'medium' }) : '';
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
