/*
 * Moves a date by minutes of elapsed time, and passes on `absDiffMs`.
 */
import { minutesToMs } from './time-helpers';
import { type DateValue, readDate } from './read-date';

export { absDiffMs } from './time-helpers';

/**
 * Negative minutes go back; an unreadable date stays invalid.
 */
export function addMinutes(date: DateValue, minutes: number): Date {
  return new Date(readDate(date).getTime() + minutesToMs(minutes));
}
