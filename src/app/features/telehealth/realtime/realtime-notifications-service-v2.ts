import { inject, Injectable } from '@angular/core';
import type * as SignalR from '@microsoft/signalr';
import { defer, firstValueFrom, Subject, Subscription, switchMap, tap, timer } from 'rxjs';
import { whenCodeIsInReach } from '../../../base/helpers/code-in-reach';
import { secondsToMs } from '../../../base/helpers/date-helpers';
import { wait } from '../../../base/helpers/wait';
import { ConfigService } from '../../../core/config/config-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { withoutSecrets } from '../../../core/logging/without-secrets';
import { AccessTokenProvider } from '../../../core/session/access-token-provider';
import { ExistingConnections } from '../../../core/session/existing-connections';
import type { HubCallback } from './hub-event';
import { reconnectPolicy, retryForAMinute } from './reconnect-policy';
import { tarnelHub } from './telehealth-hub-event';

/** The app's only connection to the practice's hub. When a new one replaces it, subscriptions stay. */
@Injectable({ providedIn: 'root' })
export class RealtimeNotificationsServiceV2 {
  /** Emits when a lost connection is back: messages may have been missed meanwhile. */
  readonly reconnected$ = new Subject<void>();
  private readonly tokenProvider = inject(AccessTokenProvider);
  private readonly logger = inject(AppLogger);
  private readonly notificationServiceUrl = inject(ConfigService).config.NOTIFICATION_SERVICE_URL ?? '';
  private readonly hubUrl = `${this.notificationServiceUrl}/${tarnelHub}`;
  private readonly maxAttempts = 6;
  private readonly activeSubscriptions = new Map<string, HubCallback[]>();
  private connection: SignalR.HubConnection | null = null;
  /** The start that is running or has succeeded. */
  private connectionPromise: Promise<void> | null = null;
  /** Stops pending attempts on a sign-out: they would connect the patient who has just left. */
  private opening = new AbortController();
  /** The attempts to get a lost connection back. */
  private returning = Subscription.EMPTY;
  private signalR!: typeof SignalR; // loaded before anything connects

  constructor() {
    inject(ExistingConnections).register(() => this.clearExistingConnections());
  }

  async openConnection(onConnected?: () => void, onError?: (error: unknown) => void): Promise<void> {
    try {
      await this.connect();
    } catch (error) {
      this.logger.error('SignalR connection attempt failed', error);
      onError?.(error);
      throw error;
    }
    onConnected?.();
  }

  /** Returns the callback, for `unsubscribe`. */
  subscribe(methodName: string, callback: HubCallback): HubCallback {
    this.activeSubscriptions.set(methodName, [...(this.activeSubscriptions.get(methodName) ?? []), callback]);
    if (this.connection) {
      this.logger.debug(`SignalR: Subscribed to '${methodName}'`);
      this.connection.on(methodName, callback);
    } else {
      this.logger.warn(`SignalR: Queueing subscription for '${methodName}' - connection not established yet`);
    }
    return callback;
  }

  unsubscribe(methodName: string, callback?: HubCallback): void {
    if (!callback) {
      this.logger.warn(
        `SignalR: unsubscribe('${methodName}') called without callback reference — ignoring to prevent blanket handler removal`,
      );
      return;
    }
    const callbacks = this.activeSubscriptions.get(methodName) ?? [];
    const first = callbacks.indexOf(callback);
    const others = callbacks.filter((_, at) => at !== first);
    if (others.length > 0) this.activeSubscriptions.set(methodName, others);
    else this.activeSubscriptions.delete(methodName);

    if (this.connection) {
      this.logger.debug(`SignalR: Unsubscribed specific handler from '${methodName}'`);
      this.connection.off(methodName, callback);
    } else {
      this.logger.debug(`SignalR: Removed '${methodName}' from subscription queue (connection not established)`);
    }
  }

  /**
   * Calls a method of the hub. Resolves after the first try, even a failed one; retries run in the background.
   * @uncalled
   */
  async invoke(methodName: string, ...args: unknown[]): Promise<void> {
    const { connection } = this;
    if (!connection) throw new Error('SignalR connection not established');
    const call = () => connection.invoke<unknown>(methodName, ...args);
    await this.retry(call, 'error while invoking the notification service directly.');
  }

  async clearExistingConnections(): Promise<void> {
    const { connection } = this;
    // Forgotten before it has stopped, so that `openConnection` creates a new one at once.
    this.connection = null;
    this.connectionPromise = null;
    this.opening.abort();
    this.opening = new AbortController();
    this.returning.unsubscribe();
    // Waits a second at most: a connection that is still opening may take 100 seconds to stop.
    await Promise.race([connection?.stop(), wait(secondsToMs(1))]);
  }

  private async connect(): Promise<void> {
    const { signal } = this.opening;
    await whenCodeIsInReach();
    this.signalR = await import('@microsoft/signalr');
    // Replaces a lost connection at once: it may wait half a minute before its next try.
    if (this.connectionPromise && this.state !== 'Reconnecting') {
      this.logger.debug('SignalR connection attempt already in progress, waiting for it to complete');
      try {
        await this.connectionPromise;
        return;
      } catch {
        this.logger.warn('Previous SignalR connection attempt failed, will retry');
      }
    }
    signal.throwIfAborted();
    if (this.state === 'Connected') {
      this.logger.debug('SignalR connection already established');
      return;
    }
    this.logger.debug('Starting new SignalR connection attempt');
    const attempt = this.ensureConnectionStarted();
    this.connectionPromise = attempt;
    try {
      await attempt;
    } catch (error) {
      if (this.connectionPromise === attempt) this.connectionPromise = null;
      throw error;
    }
    keepPageAwake();
  }

  private get state(): `${SignalR.HubConnectionState}` | undefined {
    return this.connection?.state;
  }

  private ensureConnectionStarted(): Promise<void> {
    const { connection } = this;
    return (connection && this.handleExistingConnection(connection)) ?? this.createAndStartNewConnection();
  }

  /** Null if a new connection is needed. Decided without waiting, so that the next caller finds the new one. */
  private handleExistingConnection(connection: SignalR.HubConnection): Promise<void> | null {
    switch (this.state) {
      case 'Connecting':
        return this.waitForConnectionToComplete();
      case 'Disconnected':
        return this.restartDisconnectedConnection(connection);
      default:
        return null;
    }
  }

  private async waitForConnectionToComplete(): Promise<void> {
    this.logger.debug('SignalR connection is connecting, waiting...');
    await this.connectionPromise;
    for (let checks = 0; checks < 50 && this.state === 'Connecting'; checks += 1) await wait(100);
    if (this.state !== 'Connected') throw new Error('Connection failed to establish');
  }

  private async restartDisconnectedConnection(connection: SignalR.HubConnection): Promise<void> {
    this.logger.debug('Restarting disconnected SignalR connection');
    this.tokenProvider.clearCache();
    await connection.start();
    this.applyAllSubscriptions();
    this.reconnected$.next();
  }

  private async createAndStartNewConnection(): Promise<void> {
    const lost = this.connection;
    const connection = this.createConnection();
    this.connection = connection;
    void lost?.stop(); // if the lost one came back, subscribers would get everything twice
    this.logger.debug(`Starting new SignalR connection to: ${this.hubUrl}`);
    try {
      await connection.start();
    } catch (error) {
      this.logger.error('Failed to start SignalR connection', error);
      if (lost && this.connection === connection) this.goOnTrying();
      throw error;
    }
    this.logger.debug('SignalR connection started successfully');
    this.applyAllSubscriptions();
    if (lost) this.reconnected$.next();
  }

  /** Keeps trying: a caller of `openConnection` may wait a minute before asking again. */
  private goOnTrying(): void {
    this.returning = timer(secondsToMs(1))
      .pipe(
        switchMap(() => this.openConnection()),
        retryForAMinute(),
      )
      .subscribe();
  }

  private createConnection(): SignalR.HubConnection {
    const { HubConnectionBuilder, LogLevel } = this.signalR;
    const connection = new HubConnectionBuilder()
      .withUrl(this.hubUrl, {
        accessTokenFactory: () => this.getAccessToken(),
        withCredentials: true,
      })
      .withAutomaticReconnect(reconnectPolicy)
      .withStatefulReconnect()
      .configureLogging({
        // Replaces the client's own console log, which shows the access token in addresses.
        log: (level, message) => {
          if (level >= LogLevel.Error) console.error(withoutSecrets(message));
          else if (level >= LogLevel.Information) console.info(withoutSecrets(message));
        },
      })
      .build();

    connection.onclose((error) => {
      if (this.connection !== connection) return; // closed by the app, as on each sign-out
      this.logger.error('SignalR connection closed permanently', error);
      this.connectionPromise = null;
    });
    connection.onreconnecting((error) => {
      this.logger.warn('SignalR reconnecting...', error);
      this.returning.unsubscribe();
      this.tokenProvider.clearCache();
    });
    connection.onreconnected((connectionId) => {
      this.logger.info(`SignalR reconnected! ConnectionId: ${connectionId ?? ''}`);
      this.returning = this.rejoinGroups(connection);
    });
    return connection;
  }

  /** Asks for the hub's messages again: a connection that is back gets none until then. */
  private rejoinGroups(connection: SignalR.HubConnection): Subscription {
    return defer(() => connection.invoke('RejoinGroups'))
      .pipe(
        tap({
          error: (error: unknown) => {
            this.logger.error('SignalR: Failed to rejoin groups after reconnect', error);
          },
        }),
        retryForAMinute(),
      )
      .subscribe(() => {
        this.logger.debug('SignalR: Successfully rejoined groups after reconnect');
        this.reconnected$.next();
      });
  }

  /** Called for each connection, so that a refreshed token is used. */
  private async getAccessToken(): Promise<string> {
    try {
      const token = await firstValueFrom(this.tokenProvider.get());
      if (!token) this.logger.error('SignalR: No authentication token available');
      return token ?? '';
    } catch (error) {
      this.logger.error('SignalR: Failed to fetch authentication token', error);
      throw error;
    }
  }

  private applyAllSubscriptions(): void {
    const { connection, activeSubscriptions } = this;
    if (!connection || activeSubscriptions.size === 0) return;
    const count = [...activeSubscriptions.values()].flat().length;
    this.logger.debug(
      `SignalR: Applying ${String(count)} subscription(s) across ${String(activeSubscriptions.size)} method(s)`,
    );
    for (const [methodName, callbacks] of activeSubscriptions) {
      connection.off(methodName);
      for (const callback of callbacks) {
        this.logger.debug(`SignalR: Applying subscription for '${methodName}'`);
        connection.on(methodName, callback);
      }
    }
  }

  private async retry(call: () => Promise<unknown>, label: string, attempt = 1): Promise<void> {
    try {
      await call();
    } catch (error) {
      const failed = `${label} Attempt ${String(attempt)} failed.`;
      if (attempt >= this.maxAttempts) {
        this.logger.error(`${failed} No more retries.`, error);
        return;
      }
      const seconds = 2 ** attempt;
      this.logger.warn(`${failed} Retrying in ${String(seconds)} seconds.`, error);
      setTimeout(() => void this.retry(call, label, attempt + 1), secondsToMs(seconds));
    }
  }
}

/** Holds a lock until the page is closed: browsers don't freeze a page that has one. */
function keepPageAwake(): void {
  if (!('locks' in navigator)) return;
  navigator.locks
    .request('RealtimeNotificationsServiceV2', { mode: 'shared' }, () => new Promise(() => undefined))
    .catch(() => undefined); // a browser that allows no storage gives no lock either
}
