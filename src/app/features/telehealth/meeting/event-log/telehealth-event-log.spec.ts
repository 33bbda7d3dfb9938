/*
 * Runs the event log against the real `localStorage`, with fake timers and fake uploads. Time is
 * counted in ticks of the upload interval: a tick with an empty queue only moves the new events
 * into it, and a later tick sends the first batch. That is why most tests need at least two ticks
 * before anything is posted.
 */
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import type { TelehealthEventRecord } from '../../../../api/telehealth/event-log';
import { EventManagementService } from '../../../../api/telehealth/event-management-service';
import { AppLogger } from '../../../../core/logging/app-logger';
import { ExistingConnections } from '../../../../core/session/existing-connections';
import { TokenRefresh } from '../../../../core/session/token-refresh';
import { fillStorage, tokenOf } from '../../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';
import { MediaRegionService } from './media-region-service';
import { CHIME_EVENTS_LOCAL_QUEUE, CHIME_MEETING_EVENTS_KEY, TelehealthEventLog } from './telehealth-event-log';

describe('the log of a visit', () => {
  const post = vi.fn<(sessionId: string, body: { logs: TelehealthEventRecord[] }) => unknown>();
  const sendEvents = vi.fn(() => of(null));
  const renew = vi.fn(() => of(true));
  // Answers only when a test says so, which leaves room to look at the log before the region is
  // known.
  const region = new Subject<string | null>();
  let log: TelehealthEventLog;
  // A missing key reads as an empty list.
  const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]') as TelehealthEventRecord[];
  const add = (count: number) => {
    for (let at = 0; at < count; at += 1) log.addTelehealthEventLogs(`event ${String(at)}`, {});
  };
  // One tick is five seconds and has to match the default interval of `sendLogsPeriodically`.
  const pass = (ticks: number) => vi.advanceTimersByTime(ticks * 5000);
  // The names of the events, one list for each batch posted.
  const sent = () => post.mock.calls.map(([, { logs }]) => logs.map(({ name }) => name));

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    fillStorage(); // visits of other specs log their events, too
    post.mockReturnValue(of(null));
    TestBed.configureTestingModule({
      providers: [
        { provide: EventManagementService, useValue: { v1SessionsSessionIdLogsPost: post } },
        { provide: TelehealthGuestService, useValue: { sendEvents } },
        { provide: TokenRefresh, useValue: { runAhead: renew } },
        { provide: MediaRegionService, useValue: { findNearestAwsRegion: () => region } },
        { provide: AppLogger, useValue: { info: vi.fn(), error: vi.fn() } },
      ],
    });
    log = TestBed.inject(TelehealthEventLog);
  });
  afterEach(() => {
    // Ends the interval while the fake timers that drive it are still in place.
    log.stop();
    vi.useRealTimers();
    localStorage.clear();
  });

  it('leaves in batches of a hundred, each event once and in order', () => {
    add(250);
    log.sendLogsPeriodically('visit');
    pass(1);
    expect(post).not.toHaveBeenCalled(); // the events have only moved into the queue
    // Recorded after the move, so it waits outside the queue until the 250 before it are gone.
    log.record('Page', 'opened');
    // Ticks two to four send 100, 100 and 50. The fifth finds the queue empty and moves the page's
    // event into it, and the sixth sends that one.
    pass(4);
    expect(sent().map(({ length }) => length)).toEqual([100, 100, 50]);
    expect(sent().flat()).toEqual(Array.from({ length: 250 }, (_, at) => `event ${String(at)}`));
    pass(1);
    expect(sent().at(-1)).toEqual(['tarnel:Page:opened']);
  });

  it('waits while the signal is weak', () => {
    const signal = TestBed.inject(SignalStrengthMonitoringService).signalStrength$;
    add(1);
    signal.next({ status: 'warning' });
    log.sendLogsPeriodically('visit');
    // A skipped tick does nothing at all: the event hasn't even moved into the queue.
    pass(5);
    expect(stored(CHIME_MEETING_EVENTS_KEY)).toHaveLength(1);
    signal.next({ status: 'strong' });
    pass(2);
    expect(post).toHaveBeenCalledOnce();
  });

  it('sends one batch at a time, and none twice when the next visit starts meanwhile', () => {
    const answer = new Subject();
    post.mockReturnValueOnce(answer);
    add(150);
    log.sendLogsPeriodically('visit');
    // The first tick moves the events, the second sends a hundred, and the third finds the upload
    // still locked.
    pass(3);
    // Stops the first interval, but not the batch on its way, which keeps the lock.
    log.sendLogsPeriodically('next visit');
    pass(3);
    expect(post).toHaveBeenCalledOnce();
    answer.next(null);
    answer.complete();
    // The answer has cut the queue to 50 and released the lock, so a single tick sends the rest.
    pass(1);
    expect(sent().map(({ length }) => length)).toEqual([100, 50]);
  });

  it('stops after a failure and keeps its events for the next visit', () => {
    post.mockReturnValueOnce(throwError(() => new Error()));
    add(3);
    log.sendLogsPeriodically('visit');
    // The second tick fails and ends the interval, so the other four ticks send nothing.
    pass(6);
    expect(post).toHaveBeenCalledOnce();
    expect(stored(CHIME_EVENTS_LOCAL_QUEUE)).toHaveLength(3);
    log.sendLogsPeriodically('next visit');
    // One tick is enough here, as the events are still in the queue and needn't be moved first.
    pass(1);
    expect(post).toHaveBeenCalledTimes(2);
    expect(stored(CHIME_EVENTS_LOCAL_QUEUE)).toHaveLength(0);
  });

  it('stops when the patient signs out', async () => {
    add(3);
    log.sendLogsPeriodically('visit');
    // Runs what the log has registered in its constructor.
    await TestBed.inject(ExistingConnections).clear();
    pass(3);
    expect(post).not.toHaveBeenCalled();
  });

  it('takes a new token for every batch of a guest, and none once somebody else is signed in', () => {
    const storage = fillStorage({ scope: 'guest' });
    add(201);
    log.sendLogsPeriodically('visit', true);
    // One tick to move 201 events and two to send a hundred each, which leaves one in the queue.
    pass(3);
    expect(renew).toHaveBeenCalledTimes(2);
    expect(sendEvents).toHaveBeenCalledTimes(2);
    // The stored token is no longer a guest's, so the next batch fails before a token is renewed,
    // and the last event stays.
    storage.write(StorageHelper.tokenKey, tokenOf({}));
    pass(5);
    expect(renew).toHaveBeenCalledTimes(2);
    expect(sendEvents).toHaveBeenCalledTimes(2);
  });

  it('is nobody else’s', () => {
    log.belongTo('maya');
    add(1);
    log.belongTo('maya'); // Maya's next visit
    expect(stored(CHIME_MEETING_EVENTS_KEY)).toHaveLength(1);
    // A change of owner empties both lists, so the ticks below find nothing to send.
    log.belongTo('a guest');
    log.sendLogsPeriodically('visit');
    pass(3);
    expect(post).not.toHaveBeenCalled();
  });

  it('tells the last five minutes before a failure, and no history otherwise', () => {
    // The limit is 300,000 ms: the entry of 400,000 ms is dropped, the one of 1000 ms stays. The
    // fake clock stands still, so the entries built for the comparison get the same times.
    const entry = (ageMs: number) => ({ name: 'x', timestampMs: Date.now() - ageMs });
    const attributes = { attendeeId: 'maya', meetingHistory: [entry(400_000), entry(1000)] };
    log.addTelehealthEventLogs('meetingFailed', attributes);
    log.addTelehealthEventLogs('meetingEnded', attributes, 1, 2);
    expect(stored(CHIME_MEETING_EVENTS_KEY)).toEqual([
      { name: 'meetingFailed', attributes: { attendeeId: 'maya', meetingHistory: [entry(1000)] }, additional: [] },
      { name: 'meetingEnded', attributes: { attendeeId: 'maya' }, additional: [1, 2] },
    ]);
  });

  // Three ways to be unreadable: no JSON, no list, and a list whose entry has no name. Each counts
  // as an empty list and is overwritten.
  it.each(['nonsense', '{"name":"x"}', '[{"title":"x"}]'])('begins again over what it can’t read: %s', (garbage) => {
    localStorage.setItem(CHIME_MEETING_EVENTS_KEY, garbage);
    localStorage.setItem(CHIME_EVENTS_LOCAL_QUEUE, garbage);
    add(1);
    log.sendLogsPeriodically('visit');
    pass(2);
    expect(sent()).toEqual([['event 0']]);
  });

  it('learns the nearest region while the meeting runs', async () => {
    expect(log.defaultChimeEventAttributes()).toEqual({ timestampMs: Date.now() });
    log.lookUpNearestRegion();
    await log.setDefaultChimeEventAttributes(
      {
        meeting: { meetingId: 'm', externalMeetingId: 'e', mediaRegion: 'us-east-1' },
        attendee: { attendeeId: 'maya', externalUserId: 'Patient|1001|', joinToken: '' },
      },
      { meetingId: 'm', externalMeetingId: 'e' },
    );
    expect(log.defaultChimeEventAttributes()).toMatchObject({ attendeeId: 'maya', nearestMediaRegion: null });
    // Shows up without setting the attributes again, because the region is added whenever they are
    // asked for.
    region.next('us-west-2');
    expect(log.defaultChimeEventAttributes()).toMatchObject({ nearestMediaRegion: 'us-west-2' });
  });
});
