import { addDays } from 'date-fns/addDays';
import { endOfDay } from 'date-fns/endOfDay';
import {
  DateFormats,
  displayDateFormat,
  formatApiDate,
  formatDate,
  formatDisplayDate,
  toCardExpiry,
} from './date-formats';
import * as dateHelpers from './date-helpers';

describe.each(['Pacific/Honolulu', 'America/New_York', 'Europe/London', 'Asia/Ho_Chi_Minh'])('dates in %s', (zone) => {
  beforeEach(() => vi.stubEnv('TZ', zone));
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });

  it('keeps the day that a text names', () => {
    expect(formatDate('2026-12-22', displayDateFormat)).toBe('December 22 2026');
    expect(formatDate('2026-12-22', 'MM/DD/YYYY')).toBe('12/22/2026');
    expect(formatDisplayDate('2026-12-22T23:30:00')).toBe('Dec 22, 2026');
    expect(formatApiDate('1980-05-06')).toBe('1980-05-06');
    expect(formatApiDate(new Date(1980, 4, 6))).toBe('1980-05-06');
    expect(toCardExpiry('2029-07-01T00:00:00')).toBe('0729');
    expect(DateFormats.schedulerCache('2026-03-29T00:00:00')).toBe('2026-03-29T00:00:00');
  });

  // The days on which the clocks change in New York and in London, and the last of the year.
  it.each(['2026-03-08', '2026-03-29', '2026-10-25', '2026-11-01', '2026-12-31'])(
    'knows the days around %s',
    (today) => {
      vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T23:30:00`) });
      const yesterday = addDays(`${today}T00:00`, -1);
      const tomorrow = addDays(`${today}T00:00`, 1);
      const ask = (question: (date: Date) => boolean) => [endOfDay(yesterday), new Date(), tomorrow].map(question);

      expect(dateHelpers.startOfYesterday()).toEqual(yesterday);
      expect(dateHelpers.startOfTomorrow()).toEqual(tomorrow);
      expect(ask(dateHelpers.isToday)).toEqual([false, true, false]);
      expect(ask(dateHelpers.isBeforeToday)).toEqual([true, false, false]);
      expect(ask(dateHelpers.isFutureDay)).toEqual([false, false, true]);
      expect(ask((date) => dateHelpers.isWithinLastDays(date, 1))).toEqual([false, true, true]);
      expect(dateHelpers.isWithinLastDays(addDays(yesterday, -5), 7)).toBe(true);
      expect(dateHelpers.isWithinLastDays(addDays(yesterday, -6), 7)).toBe(false);
      expect(dateHelpers.isToday(today)).toBe(true);
    },
  );

  it('compares instants wherever they were written', () => {
    expect(dateHelpers.isBeforeByFormat('2026-07-01T10:00:00+02:00', '2026-07-01T08:30:00Z')).toBe(true);
    expect(dateHelpers.absDiffMs('2026-07-01T10:00:00+02:00', '2026-07-01T08:30:00Z')).toBe(30 * 60_000);
    expect(['2026-01-01', '2026-03-01', '2026-02-01'].sort(dateHelpers.compareDates)).toEqual([
      '2026-03-01',
      '2026-02-01',
      '2026-01-01',
    ]);
  });
});

it('treats what isn’t a date as none', () => {
  for (const value of ['', null, undefined, '2026-02-30', 'soon']) {
    expect(dateHelpers.isValidDate(value)).toBe(false);
    expect([dateHelpers.isToday(value), dateHelpers.isBeforeToday(value), dateHelpers.isFutureDay(value)]).toEqual([
      false,
      false,
      false,
    ]);
    expect(dateHelpers.isWithinLastDays(value, 7)).toBe(false);
    expect(dateHelpers.compareDates(value, new Date())).toBe(0);
    expect([formatApiDate(value), formatDisplayDate(value)]).toEqual(['', '']);
  }
});
