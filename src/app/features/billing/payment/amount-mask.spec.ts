/*
 * Runs each text through the mask, then reads the number from the masked result, so that both
 * steps must agree on decimal commas, pasted thousands separators, surplus decimals and empty
 * fields.
 */
import { maskitoTransform } from '@maskito/core';
import { amountMask, readAmount } from './amount-mask';

it.each([
  ['145.00', '$145.00', 145],
  ['45,50', '$45.50', 45.5],
  ['$1,450.00', '$1450.00', 1450],
  ['1.450,00', '$1450.00', 1450],
  ['1,234,567.8', '$1234567.80', 1_234_567.8],
  ['12.345', '$12.34', 12.34],
  ['-10', '$10.00', 10],
  ['', '', 0],
  ['$', '$', 0],
])('reads %s as %s', (text, shown, amount) => {
  const field = maskitoTransform(text, amountMask);
  expect(field).toBe(shown);
  expect(readAmount(field)).toBe(amount);
});
