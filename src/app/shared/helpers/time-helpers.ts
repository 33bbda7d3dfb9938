/*
 * Converts units of time to milliseconds, and compares dates by their moment.
 */
import { isBefore } from './date-helpers';
import { type DateValue, readDate } from './read-date';

export function secondsToMs(seconds: number): number {
  return seconds * 1000;
}

export function minutesToMs(minutes: number): number {
  return minutes * 60_000;
}

/**
 * Equal moments give false.
 */
export function isAfter(a: DateValue, b: DateValue): boolean {
  return isBefore(b, a);
}

/**
 * Compares moments, not letters; an unreadable text gives false.
 */
export function isBeforeByFormat(a: string, b: string): boolean {
  return isBefore(a, b);
}

/**
 * NaN if either date can't be read.
 */
export function absDiffMs(a: DateValue, b: DateValue): number {
  return Math.abs(readDate(a).getTime() - readDate(b).getTime());
}
