import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { parseISO } from 'date-fns/parseISO';
import { startOfToday } from 'date-fns/startOfToday';
import { startOfTomorrow } from 'date-fns/startOfTomorrow';

export { startOfYesterday } from 'date-fns/startOfYesterday';
export { startOfTomorrow };

/** A date as an object, an ISO 8601 text or milliseconds, or no date. */
export type DateValue = Date | string | number | null | undefined;

/**
 * Reads a text without a time zone as local time: "2026-12-22" is midnight on the phone. Gives an invalid date if it
 * can't be read.
 */
export function readDate(value: DateValue): Date {
  return typeof value === 'string' ? parseISO(value) : new Date(value ?? NaN);
}

/** Marks a time as UTC if it has no time zone: some services leave it out. */
export function asUtc(time: string): string {
  return !time || /(Z|[+-]\d\d:?\d\d)$/i.test(time) ? time : `${time}Z`;
}

export function isValidDate(value: DateValue): boolean {
  return !isNaN(readDate(value).getTime());
}

// ---------- days in local time ----------

/** Whether a date is one of the last `n` days, today included, or later. @uncalled */
export function isWithinLastDays(date: DateValue, n: number): boolean {
  return differenceInCalendarDays(new Date(), readDate(date)) < n;
}

/** @uncalled */
export function isToday(date: DateValue): boolean {
  return differenceInCalendarDays(new Date(), readDate(date)) === 0;
}

/** @uncalled */
export function isFutureDay(date: DateValue): boolean {
  return readDate(date) >= startOfTomorrow();
}

export function isBeforeToday(date: DateValue): boolean {
  return readDate(date) < startOfToday();
}

// ---------- points in time ----------

export function isBefore(a: DateValue, b: DateValue): boolean {
  return readDate(a) < readDate(b);
}

/** @uncalled */
export function isBeforeByFormat(a: string, b: string): boolean {
  return isBefore(a, b);
}

export function isAfter(a: DateValue, b: DateValue): boolean {
  return isBefore(b, a);
}

/** Sorts later dates first. */
export function compareDates(a: DateValue, b: DateValue): number {
  return Math.sign(readDate(b).getTime() - readDate(a).getTime()) || 0;
}

export function absDiffMs(a: DateValue, b: DateValue): number {
  return Math.abs(readDate(a).getTime() - readDate(b).getTime());
}

export function addMinutes(date: DateValue, minutes: number): Date {
  return new Date(readDate(date).getTime() + minutesToMs(minutes));
}

/** In milliseconds. */
export function addOffsets(date: DateValue, offsets: readonly number[]): Date {
  return new Date(offsets.reduce((sum, offset) => sum + offset, readDate(date).getTime()));
}

export function secondsToMs(seconds: number): number {
  return seconds * 1000;
}

export function minutesToMs(minutes: number): number {
  return minutes * 60_000;
}
