import { formatApiDate } from '../../../base/helpers/date-formats';
import { RequestAppointmentFormModel } from './request-appointment-form-model';

afterEach(() => {
  vi.useRealTimers();
});

function openOn(today: string) {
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

const isBehind = 'Start date should be on or before end date';
const isAhead = 'End date should be on or after start date';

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
