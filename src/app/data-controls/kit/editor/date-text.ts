import type { MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { type MaskitoDateMode, maskitoDate, maskitoDateTime, maskitoTime } from '@maskito/kit';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { formatDate } from '../../../base/helpers/date-formats';
import { type DateValue, isValidDate, readDate } from '../../../base/helpers/date-helpers';

const dateModes: readonly string[] = [
  'dd/mm',
  'dd/mm/yyyy',
  'mm/dd',
  'mm/dd/yyyy',
  'mm/yy',
  'mm/yyyy',
  'yyyy',
  'yyyy/mm',
  'yyyy/mm/dd',
] satisfies MaskitoDateMode[];

/** Reads what was typed by a pattern of `formatDate`. What the pattern leaves out comes from `base`. */
export function parseDate(text: string, pattern: string, base = new Date()): Date | null {
  const plain = text.replaceAll('\u00a0', ' ').trim();
  const date = parse(plain, pattern.replaceAll('Y', 'y').replaceAll('D', 'd'), base);
  return isValid(date) && date.getFullYear() >= 1000 ? date : null;
}

/** A control may hold a date, or its text in the host's own pattern. */
export function readControlDate(value: unknown, pattern: string | undefined): Date | null {
  if (typeof value === 'string' && pattern) {
    const date = parseDate(value, pattern);
    if (date) return date;
  }
  return value !== '' && isValidDate(value as DateValue) ? readDate(value as DateValue) : null;
}

/** Helps to type by a pattern of numbers; any other is typed freely. */
export function dateMask(pattern: string): MaskitoOptions | null {
  const mask = toMask(pattern);
  return mask && { ...mask, preprocessors: [completeDate(pattern), ...(mask.preprocessors ?? [])] };
}

/** "1/4/2026 5:30 pm" is pasted in one piece. Letter by letter the mask would take each lone digit for the first of two. */
function completeDate(pattern: string): MaskitoPreprocessor {
  return ({ elementState, data }) => {
    const text = data || elementState.value;
    const date = /(\d\d|m)$/i.test(text) ? formatDate(parseDate(text, pattern), pattern) : '';
    if (!date || (!data && date === text.replaceAll('\u00a0', ' '))) return { elementState, data };
    const end = data ? date.search(/.M?$/) : date.length; // a mask still wants one sign to insert
    const value = date.slice(0, end).trimEnd();
    return { elementState: { value, selection: [value.length, value.length] }, data: date.charAt(end) };
  };
}

function toMask(pattern: string): MaskitoOptions | null {
  const [, day = '', time = ''] = /^([MDY/.-]*) ?([Hh]{2}:mm(?: a)?)?$/.exec(pattern) ?? [];
  const separator = /[/.-]/.exec(day)?.[0] ?? '/';
  const dateMode = day.toLowerCase().replaceAll(separator, '/') as MaskitoDateMode;
  const timeMode = time.endsWith('a') ? 'HH:MM AA' : 'HH:MM';
  if (day && !dateModes.includes(dateMode)) return null;
  if (day && time) return maskitoDateTime({ dateMode, timeMode, dateSeparator: separator, dateTimeSeparator: ' ' });
  if (day) return maskitoDate({ mode: dateMode, separator });
  return time ? maskitoTime({ mode: timeMode }) : null;
}
