/*
 * Checks the dates that the form proposes, how a new start moves the end, and which messages unfit
 * dates get. The clock is fixed before each model is made, because the model derives its limits
 * from today when it is constructed. For a today of the 18th, the first day is the 19th, the
 * proposed end the 21st, and the last day the 17th a year later.
 */
import { formatApiDate } from '../../../base/helpers/date-formats';
import { RequestAppointmentFormModel } from './request-appointment-form-model';

afterEach(() => {
  vi.useRealTimers();
});

function openOn(today: string) {
  // Half an hour before midnight local time, so a mix-up of local time and UTC would shift the day
  // in many time zones. Only Date is faked; timers stay real.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${today}T23:30:00`) });
  return new RequestAppointmentFormModel();
}

it.each([
  ['2024-03-18', '2024-03-19', '2024-03-21', '2025-03-17'],
  ['2024-03-01', '2024-03-02', '2024-03-04', '2025-02-28'], // a year after February 29
])('on %s it proposes %s to %s, and nothing after %s', (today, start, end, max) => {
  const { minDate, maxDate, controls } = openOn(today);
  const days = [minDate, controls.startDate.value, controls.endDate.value, maxDate].map(formatApiDate);
  expect(days).toEqual([start, start, end, max]);
});

// A start after the end gives an end two days later, but not past the last day: one day before it,
// the end moves by one day, and on it by none. A start on or before the end leaves the end alone.
it.each([
  ['after the end', '2025-03-10', '2025-03-12'],
  ['on the last day but one', '2025-03-16', '2025-03-17'],
  ['on the last day', '2025-03-17', '2025-03-17'],
  ['on the end', '2024-03-21', '2024-03-21'],
  ['before the end', '2024-03-20', '2024-03-21'],
])('a start %s leads to an end that fits', (_, start, end) => {
  const { startDate, endDate } = openOn('2024-03-18').controls;
  startDate.setValue(start);
  expect([formatApiDate(endDate.value), startDate.errors, endDate.errors]).toEqual([end, null, null]);
});

it('leaves an end that the patient has put before the start until there is another start', () => {
  const { controls, formGroup } = openOn('2024-03-18');
  // The first enabling emits the start, which is remembered. The second emits the same start and
  // is dropped; otherwise the end, now before the start, would be moved.
  formGroup.enable();
  controls.endDate.setValue('2024-03-18');
  formGroup.enable(); // as when the page loads again
  expect(controls.endDate.value).toBe('2024-03-18');
});

const isBehind = 'Start date should be on or before end date';
const isAhead = 'End date should be on or after start date';

// An end of today gets just the range message, as the end has no minimum of its own: a valid start
// already keeps it from being too early.
it.each([
  ['one day', '2024-03-20', '2024-03-20', [], []],
  ['the wrong way round', '2024-03-21', '2024-03-20', [isBehind], [isAhead]],
  ['today', '2024-03-18', '2024-03-20', ['The minimum date is March 19 2024'], []],
  ['until today', '2024-03-19', '2024-03-18', [isBehind], [isAhead]],
  ['more than a year ahead', '2024-03-20', '2025-03-18', [], ['The maximum date is March 17 2025']],
])('dates: %s', (_, start, end, startMessages, endMessages) => {
  const { startDate, endDate } = openOn('2024-03-18').controls;
  startDate.setValue(start);
  endDate.setValue(end);
  const messagesOf = ({ errors }: typeof startDate) =>
    Object.values((errors ?? {}) as Record<string, { message: string }>).map(({ message }) => message);
  expect([messagesOf(startDate), messagesOf(endDate)]).toEqual([startMessages, endMessages]);
});
