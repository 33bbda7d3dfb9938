import type { MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { formatDate } from '../../../base/helpers/date-formats';
import { type DateValue, isValidDate, readDate } from '../../../base/helpers/date-helpers';

/** What a pattern of numbers is made of, each with the highest number that it can be. */
const parts: Readonly<Record<string, number>> = { MM: 12, DD: 31, YY: 99, YYYY: 9999, HH: 23, hh: 12, mm: 59, a: 0 };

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

/** Helps to type by a pattern of numbers; any other is typed freely. Whether there is such a day is for the reader to say. */
export function dateMask(pattern: string): MaskitoOptions | null {
  if (pattern.match(/([a-z])\1*/gi)?.every((part) => part in parts) !== true) return null;
  return {
    mask: Array.from(pattern, (sign) => (sign === 'a' ? [/[ap]/i, /m/i] : /[a-z]/i.test(sign) ? /\d/ : sign)).flat(),
    overwriteMode: 'replace',
    preprocessors: [completeDate(pattern), keepPlaces, addZero(pattern)],
    postprocessors: [({ value, selection }) => ({ value: value.toUpperCase(), selection })],
  };
}

/** "1/4/2026 5:30 pm" is pasted in one piece. Letter by letter the mask would take each lone digit for the first of two. */
function completeDate(pattern: string): MaskitoPreprocessor {
  return ({ elementState, data }) => {
    const text = data || elementState.value;
    const date = /(\d\d|m)$/i.test(text) ? formatDate(parseDate(text, pattern), pattern) : '';
    if (!date || (!data && date === text)) return { elementState, data };
    const end = data ? date.search(/.M?$/) : date.length; // a mask still wants one sign to insert
    const value = date.slice(0, end).trimEnd();
    return { elementState: { value, selection: [value.length, value.length] }, data: date.charAt(end) };
  };
}

/** What is deleted or typed over in the middle leaves zeros, so that the numbers behind it stay what they are. */
const keepPlaces: MaskitoPreprocessor = ({ elementState: { value, selection }, data }, action) => {
  const [from, to] = selection;
  if (from === to || to === value.length) return { elementState: { value, selection }, data };
  const zeros = value.slice(from, to).replace(/\d/g, '0');
  const caret = action === 'deleteForward' ? to : from;
  return { elementState: { value: value.slice(0, from) + zeros + value.slice(to), selection: [caret, caret] }, data };
};

/** "4/" and "4" are April: no month begins with a 4. */
function addZero(pattern: string): MaskitoPreprocessor {
  return ({ elementState: { value, selection }, data }) => {
    const isAtEnd = selection[0] === value.length;
    const [, before = '', digit] = /^(.*\D|)(\d)$/.exec(value) ?? [];
    if (isAtEnd && digit && /^[^\da-z]$/i.test(data)) {
      const padded = `${before}0${digit}`;
      return { elementState: { value: padded, selection: [padded.length, padded.length] }, data };
    }
    const place = value.length + pattern.slice(value.length).search(/[a-z]/i);
    const [part = ''] = /^([a-z])\1*/i.exec(pattern.slice(place)) ?? [];
    const isFirst = part.length === 2 && pattern.charAt(place - 1) !== pattern.charAt(place);
    const isWhole = isAtEnd && isFirst && /^\d$/.test(data) && Number(data) * 10 > (parts[part] ?? 0);
    return { elementState: { value, selection }, data: isWhole ? `0${data}` : data };
  };
}
