/*
 * Checks the timing of ThrottledValue on a simulated clock, with `written` collecting what is
 * handed on.
 */
import { ThrottledValue } from './throttled-value';

describe('ThrottledValue', () => {
  let written: string[];
  let value: ThrottledValue<string>;

  beforeEach(() => {
    vi.useFakeTimers();
    written = [];
    value = new ThrottledValue((text) => written.push(text));
  });

  afterEach(() => {
    vi.useRealTimers();
  });

  it('hands on the first value at once, and of those that follow within a second only the last', () => {
    for (const text of ['M', 'Ma', 'May']) value.next(text);
    expect(written).toEqual(['M']);
    vi.advanceTimersByTime(999);
    expect(written).toEqual(['M']);
    // At 1000 ms 'May' is handed on, which starts another window, so 'Maya' has to wait until 2000
    // ms.
    vi.advanceTimersByTime(1);
    value.next('Maya');
    expect(written).toEqual(['M', 'May']);
    vi.advanceTimersByTime(1000);
    expect(written).toEqual(['M', 'May', 'Maya']);
  });

  it('hands on what waits when it is asked to, and never what was dropped', () => {
    for (const text of ['M', 'May']) value.next(text);
    value.flush();
    expect(written).toEqual(['M', 'May']);
    // The flush has ended the window, so 'S' passes at once and only 'Sam' waits to be dropped.
    for (const text of ['S', 'Sam']) value.next(text);
    value.drop();
    vi.advanceTimersByTime(5000);
    expect(written).toEqual(['M', 'May', 'S']);
  });
});
