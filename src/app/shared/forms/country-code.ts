import type { MaskitoPreprocessor } from '@maskito/core';

type ElementState = Parameters<MaskitoPreprocessor>[0]['elementState'];

/** Contacts, autofill and some records write the 1 of the country before a phone number of ten digits. */
export function withoutCountryCode(phone: string | null | undefined): string {
  const text = phone ?? '';
  const digits = text.replace(/\D/g, '');
  const hasCode = digits.startsWith('1') && digits.length > (startsAbroad.test(text) ? 1 : 10);
  return hasCode ? digits.slice(1) : text;
}

/** True, too, while nothing but a plus or +1 is typed. */
export function isFromAbroad(phone: string): boolean {
  return startsAbroad.test(withoutCountryCode(phone));
}

/**
 * A plus, or what is dialed in its place: 011 or 00, told by a 0 before ten more digits. Copied numbers may begin with signs
 * that nobody sees.
 */
const startsAbroad = /^\D*(\+|0(\D*\d){10})/;

/** What stands in a field once `data` is typed or pasted into it. */
export function textWith(data: string, { value, selection }: ElementState): string {
  const [from, to] = data ? selection : [0, 0];
  return value.slice(0, from) + data + value.slice(to);
}

/** Before a mask cuts what has no place in it. */
export const dropCountryCode: MaskitoPreprocessor = ({ elementState, data }) => {
  const whole = textWith(data, elementState);
  const phone = withoutCountryCode(whole);
  if (phone === whole) return { elementState, data };
  // What was typed or pasted must stay data, else the mask takes it for refused.
  return data
    ? { elementState: { value: '', selection: [0, 0] }, data: phone }
    : { elementState: { value: phone, selection: [phone.length, phone.length] }, data };
};
