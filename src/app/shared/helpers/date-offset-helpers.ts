/*
 * Moves a date by a sum of offsets, and tells whether a value can be read as a date.
 */
import { type DateValue, readDate } from './read-date';

/** The offsets are milliseconds. */
export function addOffsets(date: DateValue, offsets: readonly number[]): Date {
  return new Date(offsets.reduce((sum, offset) => sum + offset, readDate(date).getTime()));
}

/**
 * An unreadable date has the time NaN, as null has.
 */
export function isValidDate(value: DateValue): boolean {
  return !isNaN(readDate(value).getTime());
}
