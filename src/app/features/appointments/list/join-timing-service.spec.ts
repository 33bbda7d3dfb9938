/*
 * Runs the real `JoinTimingService` on a fake clock, with only the feature flags replaced, and
 * notes the moments at which its timers fire. `at` has to set the clock before anything
 * subscribes, because a timer works out its delay from the current time on subscription.
 * `advanceTimersByTime` moves the clock and fires what falls due on the way, while `setSystemTime`
 * moves only the time of day, which is how a phone's sleep is imitated.
 */
import { TestBed } from '@angular/core/testing';
import { merge, of } from 'rxjs';
import type { AppointmentRecord } from '../../../api/portal/appointment';
import { TelehealthFeatureFlagService } from '../../telehealth/flags/telehealth-feature-flag-service';
import { JoinTimingService } from './join-timing-service';

const day = '2026-03-10T';
const startUtc = `${day}10:00:00Z`;
const endUtc = `${day}10:50:00Z`;
const appointment = { startUtc, endUtc } as AppointmentRecord;

describe('when to join', () => {
  let timing: JoinTimingService;
  let isOn: boolean;

  beforeEach(() => {
    isOn = true;
    const configuration = { preSessionWaitingRoomDurationInMinutes: 15, minimumDurationInMinutes: 30 };
    const flags = { getDurationConfiguration: () => of(configuration), hasDurationConfiguration: () => of(isOn) };
    TestBed.configureTestingModule({ providers: [{ provide: TelehealthFeatureFlagService, useValue: flags }] });
    timing = TestBed.inject(JoinTimingService);
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });

  const at = (time: string) => vi.useFakeTimers({ now: new Date(`${day}${time}Z`) });
  /** Notes what a join button would show each time a timer fires, with the time of day. */
  const follow = ({ startUtc, endUtc }: AppointmentRecord) => {
    const seen: string[] = [];
    merge(...timing.getTimersForEventChange({ startUtc, endUtc } as AppointmentRecord)).subscribe(() => {
      // The end has to be asked first: once an appointment is over its opening has passed too, so
      // the other order would say "open".
      const state = timing.isAppointmentEnded(startUtc, endUtc)
        ? 'over'
        : timing.isAppointmentAbleToJoin(startUtc)
          ? 'open'
          : 'asleep';
      seen.push(`${new Date().toISOString().slice(11, 23)} ${state}`);
    });
    return seen;
  };

  // An instant has passed only when the clock is beyond it, hence the extra millisecond: 10:00
  // less 5 minutes gives 09:55:00.001. The end has one more second of grace, 10:50:01.001. At
  // exactly 09:55:00 the opening is still ahead and gets its timer; at 10:50:02 both are past and
  // none is set.
  it.each([
    ['09:50:00', ['09:55:00.001 open', '10:50:01.001 over']],
    ['09:55:00', ['09:55:00.001 open', '10:50:01.001 over']],
    ['10:30:00', ['10:50:01.001 over']],
    ['10:50:02', []],
  ])('timers of %s wake a button that sees the change', (now, expected) => {
    at(now);
    const seen = follow(appointment);
    vi.advanceTimersByTime(2 * 3_600_000);
    expect(seen).toEqual(expected);
  });

  it('no timer runs longer than a browser can count', () => {
    at('09:50:00');
    // 25 days are 2,160,000,000 ms, and the opening is only 300,000 ms sooner. Both exceed the
    // limit of 2,147,483,647 ms, so neither gets a timer.
    const later = new Date(Date.now() + 25 * 86_400_000).toISOString();
    const seen = follow({ startUtc: later, endUtc: later } as AppointmentRecord);
    vi.advanceTimersByTime(60_000);
    expect(vi.getTimerCount()).toBe(0);
    expect(seen).toEqual([]);
  });

  it('a phone that slept looks at the clock when it wakes', () => {
    at('09:50:00');
    const seen = follow(appointment);
    vi.setSystemTime(`${day}09:57:00Z`); // the phone slept: its timers stood still
    // Waking replaces the old timer by one counted from 09:57. The opening is past by then, so its
    // delay is 0, but it still needs a turn of the clock to fire.
    document.dispatchEvent(new Event('visibilitychange'));
    vi.advanceTimersByTime(0);
    expect(seen).toEqual(['09:57:00.000 open']);
  });

  it('a page hears of each end and of each new day, even when its phone slept', () => {
    vi.useFakeTimers({ now: new Date(2026, 2, 10, 22) });
    const at = (day: number, hour: number) => new Date(2026, 2, day, hour).toISOString();
    // The ends are 21:00, 22:00 and 23:00 local time. At 22:00 the first is past and gets no
    // timer; the second is still ahead because of its second of grace.
    const shown = [20, 21, 22].map((hour) => ({ startUtc: at(10, hour), endUtc: at(10, hour + 1) }));
    // Without an end the date is invalid, and its timer must stay silent without disturbing the
    // others.
    const endless = { startUtc: at(10, 20) };
    const heard: string[] = [];
    timing
      .endsAndNewDay([...shown, endless] as AppointmentRecord[])
      .subscribe(() => heard.push(new Date().toString().slice(8, 21)));
    vi.advanceTimersByTime(3 * 3_600_000);
    vi.setSystemTime(new Date(2026, 2, 12, 7)); // the phone slept: its timers stood still
    document.dispatchEvent(new Event('visibilitychange'));
    vi.advanceTimersByTime(24 * 3_600_000);
    expect(heard).toEqual(['10 2026 22:00', '10 2026 23:00', '11 2026 00:00', '12 2026 07:00', '13 2026 00:00']);
  });

  it('the end of an appointment that is long over comes at once', () => {
    at('12:00:00');
    const ended = vi.fn();
    // Unlike the timers for a join button, this one isn't left out when the end is past: its
    // negative delay is raised to 0.
    timing.getTimerForAutomaticallyEnd(startUtc, endUtc).subscribe(ended);
    vi.advanceTimersByTime(0);
    expect(ended).toHaveBeenCalledOnce();
  });

  it('a visit whose times name no zone doesn’t end hours too early', () => {
    // In a zone seven hours ahead of UTC, 10:50 read as local time would be 03:50 UTC, long past
    // at 10:30, and the visit would end at once.
    vi.stubEnv('TZ', 'Asia/Ho_Chi_Minh');
    at('10:30:00');
    const ended = vi.fn();
    timing.getTimerForAutomaticallyEnd(`${day}10:00:00`, `${day}10:50:00`).subscribe(ended);
    vi.advanceTimersByTime(20 * 60_000);
    expect(ended).not.toHaveBeenCalled();
    vi.advanceTimersByTime(2000);
    expect(ended).toHaveBeenCalledOnce();
  });

  // With a minimum of 30 minutes from 10:00, an end at 10:29:59 moves to 10:30. An end at exactly
  // 10:30 isn't short, so its text comes back unchanged, without milliseconds.
  it.each([
    ['10:15:00Z', '10:30:00.000Z'],
    ['10:29:59Z', '10:30:00.000Z'],
    ['10:30:00Z', '10:30:00Z'],
    ['10:50:00Z', '10:50:00Z'],
  ])('a practice can give short appointments more time: until %s', (end, effective) => {
    expect(timing.calculateEndTimeWithMinimumDuration(startUtc, day + end)).toBe(day + end);
    timing.initialize().subscribe();
    expect(timing.calculateEndTimeWithMinimumDuration(startUtc, day + end)).toBe(day + effective);
  });

  it('a button that was there before the practice’s durations keeps to them', () => {
    at('09:40:00');
    const seen: string[] = [];
    // The first emission comes on subscribing, the second with the new durations. The second
    // `initialize` brings the same ones and adds nothing. The opening then follows the 15 minutes,
    // at 09:45 instead of 09:55.
    timing.nowAndAtEventChange(appointment).subscribe(() => seen.push(new Date().toISOString().slice(11, 23)));
    timing.initialize().subscribe();
    timing.initialize().subscribe();
    vi.advanceTimersByTime(2 * 3_600_000);
    expect(seen).toEqual(['09:40:00.000', '09:40:00.000', '09:45:00.001', '10:50:01.001']);
  });

  it('a practice can open its waiting room earlier', () => {
    at('09:45:01');
    expect(timing.isAppointmentAbleToJoin(startUtc)).toBe(false);
    // The answer still names 15 minutes here, but they count only while the flag is on.
    isOn = false;
    timing.initialize().subscribe();
    expect(timing.isAppointmentAbleToJoin(startUtc)).toBe(false);
    isOn = true;
    timing.initialize().subscribe();
    expect(timing.isAppointmentAbleToJoin(startUtc)).toBe(true);
    isOn = false; // as at the practice of the next patient on this phone
    timing.initialize().subscribe();
    expect(timing.isAppointmentAbleToJoin(startUtc)).toBe(false);
  });
});
