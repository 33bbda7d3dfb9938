import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { startOfToday } from 'date-fns/startOfToday';
import { startOfTomorrow } from 'date-fns/startOfTomorrow';
import { type DateValue, readDate } from './read-date';

// Days in local time. Import all as one: `import * as dateHelpers from '…/date-helpers'`.

export { startOfYesterday } from 'date-fns/startOfYesterday';
export { startOfTomorrow };

/** The n days that end today, and any later day. */
export function isWithinLastDays(date: DateValue, n: number): boolean {
  return differenceInCalendarDays(new Date(), readDate(date)) < n;
}

export function isToday(date: DateValue): boolean {
  return differenceInCalendarDays(new Date(), readDate(date)) === 0;
}

export function isFutureDay(date: DateValue): boolean {
  return readDate(date) >= startOfTomorrow();
}

export function isBeforeToday(date: DateValue): boolean {
  return readDate(date) < startOfToday();
}

export function isBefore(a: DateValue, b: DateValue): boolean {
  return readDate(a) < readDate(b);
}

/** As a sort order it puts later dates first. */
export function compareDates(a: DateValue, b: DateValue): number {
  return Math.sign(readDate(b).getTime() - readDate(a).getTime()) || 0;
}
