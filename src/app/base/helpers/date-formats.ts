import { format } from 'date-fns/format';
import { lightFormat } from 'date-fns/lightFormat';
import { type DateValue, isValidDate, readDate } from './date-helpers';

/** For `formatDate`. */
export const displayDateFormat = 'MMMM D YYYY';

/** Formats a date in English by a pattern such as "MM/DD/YYYY". Empty for no date. */
export function formatDate(date: DateValue, pattern: string): string {
  return isValidDate(date) ? format(readDate(date), pattern.replaceAll('Y', 'y').replaceAll('D', 'd')) : '';
}

/**
 * One per language, because creating one is slow. In UTC, because a kept format doesn't notice a change of the phone's
 * time zone.
 */
const displayFormats = new Map<string, Intl.DateTimeFormat>();

/** Formats a date for a list, in the page's language. */
export function formatDisplayDate(date: DateValue): string {
  if (!isValidDate(date)) return '';
  const language = document.documentElement.lang || 'en';
  const display =
    displayFormats.get(language) ?? new Intl.DateTimeFormat(language, { dateStyle: 'medium', timeZone: 'UTC' });
  displayFormats.set(language, display);
  const day = readDate(date);
  return display.format(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()));
}

/** Formats a day as the patient's record stores it. */
export function formatApiDate(date: DateValue): string {
  return toText(date, 'yyyy-MM-dd');
}

/** The expiry month of a card: "0729" for July 2029. */
export function toCardExpiry(month: DateValue): string {
  return toText(month, 'MMyy');
}

/** Patterns for dates in requests: local time, without a time zone. */
export const DateFormats = {
  schedulerCache: (date: DateValue) => toText(date, "yyyy-MM-dd'T'HH:mm:ss"),
  patientPortal: formatApiDate,
} as const;

function toText(date: DateValue, pattern: string): string {
  return isValidDate(date) ? lightFormat(readDate(date), pattern) : '';
}
