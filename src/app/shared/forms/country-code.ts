import type { MaskitoPreprocessor } from '@maskito/core';

type ElementState = Parameters<MaskitoPreprocessor>[0]['elementState'];

/** Takes off the 1 that contacts, autofill and some records put before a US phone number. Some records keep a number. */
export function withoutCountryCode(phone: string | number | null | undefined): string {
  const text = String(phone ?? '');
  const digits = text.replace(/\D/g, '');
  const hasCode = digits.startsWith('1') && digits.length > (startsAbroad.test(text) ? 1 : 10);
  return hasCode ? digits.slice(1) : text;
}

/** Also true while only a plus or +1 is typed. */
export function isFromAbroad(phone: string): boolean {
  return startsAbroad.test(withoutCountryCode(phone));
}

/**
 * Matches numbers that begin with a plus, or with 011 or 00 in its place: a 0 before ten more digits. Copied numbers
 * may begin with invisible characters.
 */
const startsAbroad = /^\D*(\+|0(\D*\d){10})/;

/** The text in a field once `data` is typed or pasted into it. */
export function textWith(data: string, { value, selection }: ElementState): string {
  const [from, to] = data ? selection : [0, 0];
  return value.slice(0, from) + data + value.slice(to);
}

/** Takes the country code off before the mask cuts the number to its length. */
export const dropCountryCode: MaskitoPreprocessor = ({ elementState, data }) => {
  const whole = textWith(data, elementState);
  const phone = withoutCountryCode(whole);
  if (phone === whole) return { elementState, data };
  // Returns typed or pasted text as `data`: otherwise the mask takes it for refused.
  return data
    ? { elementState: { value: '', selection: [0, 0] }, data: phone }
    : { elementState: { value: phone, selection: [phone.length, phone.length] }, data };
};
