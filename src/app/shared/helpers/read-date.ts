import { parseISO } from 'date-fns/parseISO';

/** A date as services, controls and clocks give it: an object, an ISO 8601 text, milliseconds, or none. */
export type DateValue = Date | string | number | null | undefined;

/** Texts without a zone are local time, days too ("2026-12-22" is that day's local midnight). What can't be read is an invalid date. */
export function readDate(value: DateValue): Date {
  return typeof value === 'string' ? parseISO(value) : new Date(value ?? NaN);
}
