import { endOfMonth } from 'date-fns/endOfMonth';

const century = Math.floor(new Date().getFullYear() / 100) * 100;

/** The first day of a card's last month, from "MMYY"; an invalid date where that can't be read. */
export function readCardExpiry(expiry: string): Date {
  const [month, year] = [expiry.slice(0, 2), expiry.slice(2, 4)].map((part) => parseInt(part, 10));
  return new Date(century + (year ?? NaN), (month ?? NaN) - 1);
}

/** False also where the practice hasn't written the month, or in another way. */
export const isExpired = (expiry: string | null | undefined): boolean =>
  new Date() > endOfMonth(readCardExpiry(expiry ?? ''));
