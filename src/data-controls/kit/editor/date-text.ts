import type { MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { formatDate } from '../../../app/base/helpers/date-formats';
import { type DateValue, isValidDate, readDate } from '../../../app/base/helpers/date-helpers';

/** The parts of a numeric date pattern, each with its highest number. */
const parts: Readonly<Record<string, number>> = { MM: 12, DD: 31, YY: 99, YYYY: 9999, HH: 23, hh: 12, mm: 59, a: 0 };

/** Reads a date typed by a pattern of `formatDate`. Parts that the pattern lacks come from `base`. */
export function parseDate(text: string, pattern: string, base = new Date()): Date | null {
  const plain = text.replaceAll('\u00a0', ' ').trim();
  const date = parse(plain, pattern.replaceAll('Y', 'y').replaceAll('D', 'd'), base);
  return isValid(date) && date.getFullYear() >= 1000 ? date : null;
}

/** The date of a control's value, which may be a text in the host's own pattern. */
export function readControlDate(value: unknown, pattern: string | undefined): Date | null {
  if (typeof value === 'string' && pattern) {
    const date = parseDate(value, pattern);
    if (date) return date;
  }
  return value !== '' && isValidDate(value as DateValue) ? readDate(value as DateValue) : null;
}

/**
 * The typing mask for a numeric pattern; null for patterns with names of months or days. It lets impossible days
 * through.
 */
export function dateMask(pattern: string): MaskitoOptions | null {
  if (pattern.match(/([a-z])\1*/gi)?.every((part) => part in parts) !== true) return null;
  return {
    mask: Array.from(pattern, (sign) => (sign === 'a' ? [/[ap]/i, /m/i] : /[a-z]/i.test(sign) ? /\d/ : sign)).flat(),
    overwriteMode: 'replace',
    preprocessors: [completeDate(pattern), keepPlaces, addZero(pattern)],
    postprocessors: [({ value, selection }) => ({ value: value.toUpperCase(), selection })],
  };
}

/** Takes a date that is pasted as a whole: digit by digit, the mask would misread "1/4/2026". */
function completeDate(pattern: string): MaskitoPreprocessor {
  return ({ elementState, data }) => {
    const text = data || elementState.value;
    const date = /(\d\d|m)$/i.test(text) ? formatDate(parseDate(text, pattern), pattern) : '';
    if (!date || (!data && date === text)) return { elementState, data };
    const end = data ? date.search(/.M?$/) : date.length; // leaves one character for the mask to insert
    const value = date.slice(0, end).trimEnd();
    return { elementState: { value, selection: [value.length, value.length] }, data: date.charAt(end) };
  };
}

/**
 * Puts zeros in place of digits that are deleted or typed over in the middle, so that the later ones keep their place.
 */
const keepPlaces: MaskitoPreprocessor = ({ elementState: { value, selection }, data }, action) => {
  const [from, to] = selection;
  if (from === to || to === value.length) return { elementState: { value, selection }, data };
  const zeros = value.slice(from, to).replace(/\d/g, '0');
  const caret = action === 'deleteForward' ? to : from;
  return { elementState: { value: value.slice(0, from) + zeros + value.slice(to), selection: [caret, caret] }, data };
};

/** Puts a zero before a lone digit once it is clear: "4/" and "4" are April. */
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
