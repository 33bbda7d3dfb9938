/*
 * Runs the hub service against fake connections, so that each test decides whether a start
 * succeeds and when a connection is lost. Only the builder's `build` is replaced: it adds a new
 * fake to `connections`, where index 0 is the first one built and index 1 its replacement. Tests
 * steer a fake through `answer`, through its `state`, and by calling the handlers that the service
 * has registered on it. How often something was built, started or stopped then shows whether the
 * service reused, restarted or replaced a connection.
 */
import { TestBed } from '@angular/core/testing';
import {
  type HubConnection,
  HubConnectionBuilder,
  type ILogger,
  type IRetryPolicy,
  LogLevel,
} from '@microsoft/signalr';
import { of } from 'rxjs';
import { ConfigService } from '../../../core/config/config-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { AccessTokenProvider } from '../../../core/session/access-token-provider';
import type { HubCallback } from './hub-event';
import { RealtimeNotificationsServiceV2 } from './realtime-notifications-service-v2';

/** A fake connection. `answer` decides whether it can be started. */
class FakeConnection {
  /**
   * The service reads this to choose between waiting, restarting and replacing. Tests also set it
   * by hand to act out a loss.
   */
  state = 'Disconnected';
  readonly heard: Record<string, HubCallback[]> = {};
  /**
   * Reads `answer` at each call, so a test can change the outcome between two starts. The state is
   * 'Connecting' before the first await, which lets a second caller in the same moment see that a
   * start is running.
   */
  readonly start = vi.fn(async () => {
    this.state = 'Connecting';
    await answer().catch((error: unknown) => {
      this.state = 'Disconnected';
      throw error;
    });
    this.state = 'Connected';
  });
  /**
   * Leaves `state` as it is, so a replaced fake still reads 'Reconnecting' afterwards.
   */
  readonly stop = vi.fn(() => Promise.resolve());
  readonly invoke = vi.fn(() => Promise.resolve());
  /**
   * These three only record the handlers. Nothing calls them until a test takes one out of
   * `mock.calls` and runs it.
   */
  readonly onclose = vi.fn();
  readonly onreconnecting = vi.fn();
  readonly onreconnected = vi.fn<(callback: (id: string) => void) => void>();

  on(method: string, callback: HubCallback): void {
    (this.heard[method] ??= []).push(callback);
  }
  /**
   * Without a callback the whole list is emptied. The service relies on this when it applies its
   * subscriptions to a restarted connection: otherwise each would be there twice.
   */
  off(method: string, callback?: HubCallback): void {
    this.heard[method] = (this.heard[method] ?? []).filter((other) => callback && other !== callback);
  }
  say(method: string, id: string): void {
    for (const callback of this.heard[method] ?? []) callback({ id });
  }
}

let answer: () => Promise<void>;

describe('RealtimeNotificationsServiceV2', () => {
  const logger = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  let connections: FakeConnection[];
  let hub: RealtimeNotificationsServiceV2;

  beforeEach(() => {
    connections = [];
    answer = () => Promise.resolve();
    // The builder's other methods stay real, so later tests can spy on them to get the retry
    // policy and the log that the service passes in.
    vi.spyOn(HubConnectionBuilder.prototype, 'build').mockImplementation(() => {
      connections.push(new FakeConnection());
      return connections.at(-1) as unknown as HubConnection;
    });
    TestBed.configureTestingModule({
      providers: [
        { provide: AppLogger, useValue: logger },
        { provide: AccessTokenProvider, useValue: { get: () => of('token'), clearCache: vi.fn() } },
        { provide: ConfigService, useValue: { config: { NOTIFICATION_SERVICE_URL: 'https://hub.test' } } },
      ],
    });
    hub = TestBed.inject(RealtimeNotificationsServiceV2);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
    // `logger` and the nested `isBack` are created once and shared, so calls counted in one test
    // would show up in the next.
    vi.clearAllMocks();
  });

  it('builds one connection for all who open it at once', async () => {
    // Checks the state inside the callback: if it ran before the start had finished, the
    // expectation would throw and reject `openConnection`.
    const connected = vi.fn(() => {
      expect(connections[0]?.state).toBe('Connected');
    });
    await Promise.all([hub.openConnection(connected), hub.openConnection(connected)]);
    await hub.openConnection(connected);
    expect(connected).toHaveBeenCalledTimes(3);
    expect(connections).toHaveLength(1);
    expect(connections[0]?.start).toHaveBeenCalledOnce();
  });

  it('starts the same connection again after a failed start, once for all who waited', async () => {
    const offline = new Error('offline');
    // Replaces itself when first called, so only the first start fails. Of the two callers who
    // waited, one then restarts the connection and the other finds it 'Connecting' and waits: two
    // starts in all.
    answer = () => {
      answer = () => Promise.resolve();
      return Promise.reject(offline);
    };
    const failed = vi.fn();
    const results = await Promise.allSettled([
      hub.openConnection(undefined, failed),
      hub.openConnection(),
      hub.openConnection(),
    ]);
    expect(results.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled']);
    expect(failed).toHaveBeenCalledExactlyOnceWith(offline);
    expect(connections).toHaveLength(1);
    expect(connections[0]?.start).toHaveBeenCalledTimes(2);
  });

  it('keeps subscriptions from before the connection and over a cleared one', async () => {
    const [one, other] = [vi.fn(), vi.fn()];
    hub.subscribe('Started', one);
    const handle = hub.subscribe('Started', other);
    await hub.openConnection();
    connections[0]?.say('Started', 'a');
    hub.unsubscribe('Started', handle);
    // Without a callback this is ignored, so `one` still hears 'b'.
    hub.unsubscribe('Started');
    connections[0]?.say('Started', 'b');
    await hub.clearExistingConnections();
    await hub.openConnection();
    connections[1]?.say('Started', 'c');
    expect(one.mock.calls).toEqual([[{ id: 'a' }], [{ id: 'b' }], [{ id: 'c' }]]);
    expect(other.mock.calls).toEqual([[{ id: 'a' }]]);
  });

  it('opens nothing any more for a patient who has left meanwhile', async () => {
    const opening = [hub.openConnection(), hub.openConnection()];
    // Both calls are still waiting for the client's code to load. They hold the abort signal from
    // before the sign-out, so they reject before anything is built.
    await hub.clearExistingConnections();
    expect((await Promise.allSettled(opening)).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    expect(connections).toHaveLength(0);
  });

  it('opens a new connection while the cleared one is still stopping', async () => {
    await hub.openConnection();
    connections[0]?.stop.mockReturnValue(new Promise(() => undefined));
    void hub.clearExistingConnections();
    await hub.openConnection();
    const [closed] = connections[0]?.onclose.mock.calls[0] as [() => void];
    // The late close of a forgotten connection must be ignored: it is not an error, and the start
    // of the new connection must stay remembered.
    closed();
    expect(logger.error).not.toHaveBeenCalled();
    await hub.openConnection();
    expect(connections).toHaveLength(2);
    expect(connections[1]?.start).toHaveBeenCalledOnce();
  });

  it('tries a lost connection again after 1, 2, 4 … 32 seconds, and joins its groups again', async () => {
    const reconnecting = vi.spyOn(HubConnectionBuilder.prototype, 'withAutomaticReconnect');
    await hub.openConnection();
    const policy = reconnecting.mock.calls[0]?.[0] as unknown as IRetryPolicy;
    // The delay is 2 to the power of the earlier tries, in seconds: 0 gives 1000 ms, 5 gives
    // 32,000 ms. At 6 the policy returns null, which makes the client give up.
    const delays = [0, 1, 2, 3, 4, 5, 6].map((previousRetryCount) =>
      policy.nextRetryDelayInMilliseconds({ previousRetryCount, elapsedMilliseconds: 0, retryReason: new Error() }),
    );
    expect(delays).toEqual([1000, 2000, 4000, 8000, 16_000, 32_000, null]);
    connections[0]?.onreconnected.mock.calls[0]?.[0]('id');
    expect(connections[0]?.invoke.mock.calls).toEqual([['RejoinGroups']]);
  });

  it('joins its groups again until the hub lets it, and tells only then that the connection is back', async () => {
    vi.useFakeTimers();
    const isBack = vi.fn();
    hub.reconnected$.subscribe(isBack);
    await hub.openConnection();
    connections[0]?.invoke.mockRejectedValueOnce(new Error('busy'));
    connections[0]?.onreconnected.mock.calls[0]?.[0]('id');
    await vi.advanceTimersByTimeAsync(0);
    expect(isBack).not.toHaveBeenCalled();
    // Long enough for the second try, which succeeds. Only then may `reconnected$` emit, as the
    // hub sends nothing before the groups are joined.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(connections[0]?.invoke.mock.calls).toEqual([['RejoinGroups'], ['RejoinGroups']]);
    expect(isBack).toHaveBeenCalledOnce();
  });

  it('tells when a connection that was given up is there again', async () => {
    const isBack = vi.fn();
    hub.reconnected$.subscribe(isBack);
    await hub.openConnection();
    expect(isBack).not.toHaveBeenCalled();
    const [connection] = connections;
    if (connection) connection.state = 'Disconnected';
    const [giveUp] = connection?.onclose.mock.calls[0] as [() => void];
    // Makes the service forget its finished start. Otherwise the next `openConnection` would wait
    // for that old promise and return without restarting.
    giveUp();
    await hub.openConnection();
    expect(isBack).toHaveBeenCalledOnce();
    expect(connections).toHaveLength(1);
  });

  describe('a connection that waits for its next try', () => {
    const isBack = vi.fn();
    beforeEach(async () => {
      hub.reconnected$.subscribe(isBack);
      hub.subscribe('Started', vi.fn());
      await hub.openConnection();
      // In this state the service passes over its finished start and builds a new connection.
      if (connections[0]) connections[0].state = 'Reconnecting';
    });

    it('is replaced at once by one new connection for all who ask, and that is told', async () => {
      await Promise.all([hub.openConnection(), hub.openConnection()]);
      await hub.openConnection();
      // Each row holds the state, the starts and the stops. The lost connection must be stopped,
      // or subscribers would get everything twice.
      expect(
        connections.map(({ state, start, stop }) => [state, start.mock.calls.length, stop.mock.calls.length]),
      ).toEqual([
        ['Reconnecting', 1, 1],
        ['Connected', 1, 0],
      ]);
      expect(connections[1]?.heard['Started']).toHaveLength(1);
      expect(isBack).toHaveBeenCalledOnce();
    });

    it('isn’t given up when the new one doesn’t open yet', async () => {
      vi.useFakeTimers();
      answer = () => Promise.reject(new Error('offline'));
      await expect(hub.openConnection()).rejects.toThrow('offline');
      answer = () => Promise.resolve();
      // The service tries again by itself after a second. It finds the new connection
      // 'Disconnected' and restarts it, so no third one is built.
      await vi.advanceTimersByTimeAsync(1000);
      expect(connections.map(({ state }) => state)).toEqual(['Reconnecting', 'Connected']);
      expect(isBack).toHaveBeenCalledOnce();
    });

    it('is over for a patient who signs out while the new one opens', async () => {
      vi.useFakeTimers();
      // Signs out in the middle of the start. The failed connection is then no longer the current
      // one, so no further tries are planned.
      answer = async () => {
        await hub.clearExistingConnections();
        throw new Error('stopped');
      };
      await expect(hub.openConnection()).rejects.toThrow('stopped');
      await vi.advanceTimersByTimeAsync(60_000);
      expect(connections).toHaveLength(2);
      expect(connections[1]?.start).toHaveBeenCalledOnce();
    });
  });

  it('calls a hub method up to six times, and lets the caller go on after the first', async () => {
    await expect(hub.invoke('Greet')).rejects.toThrow('SignalR connection not established');
    await hub.openConnection();
    vi.useFakeTimers();
    connections[0]?.invoke.mockRejectedValue(new Error('busy'));
    await hub.invoke('Greet', 'Maya');
    const calls = [connections[0]?.invoke.mock.calls.length];
    // The wait after try n is 2 to the power of n seconds, so the sixth try comes after 32. The
    // extra 64 seconds show that there is no seventh.
    for (const seconds of [2, 4, 8, 16, 32, 64]) {
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      calls.push(connections[0]?.invoke.mock.calls.length);
    }
    expect(calls).toEqual([1, 2, 3, 4, 5, 6, 6]);
    expect(connections[0]?.invoke).toHaveBeenLastCalledWith('Greet', 'Maya');
  });

  it('keeps the access token out of the client’s log', async () => {
    const logging = vi.spyOn(HubConnectionBuilder.prototype, 'configureLogging');
    const print = vi.spyOn(console, 'info').mockReturnValue();
    await hub.openConnection();
    const client = logging.mock.calls[0]?.[0] as unknown as ILogger;
    // Below `Information`, so it isn't printed.
    client.log(LogLevel.Debug, 'A detail');
    client.log(LogLevel.Information, 'WebSocket connected to wss://hub.test/tarnelHub?id=1&access_token=secret.');
    expect(print.mock.calls).toEqual([['WebSocket connected to wss://hub.test/tarnelHub?…']]);
  });
});
