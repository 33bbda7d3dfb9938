import { maskitoTransform } from '@maskito/core';
import { dateMask } from './date-text';

describe('dateMask', () => {
  it.each([
    ['MM/DD/YYYY', '1/4/2026', '01/04/2026'],
    ['MM/DD/YYYY', '01042026', '01/04/2026'],
    ['MM/DD/YYYY', '02/30/2026', '02/30/2026'],
    ['MM/DD/YYYY', '13/13/2026', '13/13/2026'],
    ['MM/DD/YYYY hh:mm a', '1/4/2026 5:30 pm', '01/04/2026 05:30 PM'],
    ['MM/DD/YYYY hh:mm a', '12/24/2026 11:05 AM', '12/24/2026 11:05 AM'],
    ['YYYY-MM-DD', '2026-12-1', '2026-12-1'],
    ['hh:mm a', '9:15 am', '09:15 AM'],
  ])('takes a pasted %s from "%s"', (pattern, pasted, shown) => {
    const options = dateMask(pattern);
    expect(options && maskitoTransform(pasted, options)).toBe(shown);
  });
});
