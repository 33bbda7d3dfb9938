/*
 * Checks which characters of a mask become open places and which stay fixed.
 */
import { emptyMask, readMask } from './mask';

it.each([
  ['(000) 000-0000', '(___) ___-____'],
  ['A0A 0A0', '___ ___'],
  [String.raw`\A-00`, 'A-__'],
])('the mask %s is "%s" while nothing is typed', (mask, expected) => {
  expect(emptyMask(readMask(mask), '_')).toBe(expected);
});

it('takes characters of the host’s own', () => {
  // The text 'a-f' lists three characters and is no range, so '-' fits it.
  const mask = readMask('H0', { H: 'a-f', '0': /[01]/ }).map((entry) => entry instanceof RegExp && entry.test('-'));
  expect(mask).toEqual([true, false]);
});
