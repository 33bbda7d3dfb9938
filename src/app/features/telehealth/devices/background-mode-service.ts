import { inject, Injectable } from '@angular/core';
import type { AppPlugin } from '@capacitor/app';
import { Capacitor, type PluginListenerHandle } from '@capacitor/core';
import type { ForegroundServicePlugin } from '@capawesome-team/capacitor-android-foreground-service';
import { ServiceType } from '@capawesome-team/capacitor-android-foreground-service/dist/esm/definitions';
import { defer, type Observable, of } from 'rxjs';
import { nativePort } from '../../../base/native/native-port';
import { AppLogger } from '../../../core/logging/app-logger';
import type { DeviceAccess } from '../../../shared/permissions/device-access';

export const BackgroundModeEvent = { HeadphoneConnectionChange: 'headphoneConnectionChange' } as const;
export type BackgroundModeEvent = (typeof BackgroundModeEvent)[keyof typeof BackgroundModeEvent];

type ForegroundTask = () => Promise<unknown>;

const notification = {
  id: 1,
  title: 'ZUNA Telehealth',
  body: 'Session in progress - tap to return',
  smallIcon: 'mark', // a drawable of the Android project
  serviceType: ServiceType.Microphone, // keeps the microphone on while the app is in the background
};

/** Keeps a visit running while the patient uses another app, and delays tasks until the return. Android only. */
@Injectable({ providedIn: 'root' })
export class BackgroundModeService {
  private readonly logger = inject(AppLogger);
  private readonly app = nativePort('App', {} as AppPlugin);
  private readonly service = nativePort('ForegroundService', {} as ForegroundServicePlugin);
  private readonly isAndroid = Capacitor.getPlatform() === 'android';
  private readonly pendingTasks = new Map<string, ForegroundTask>();
  private listener: PluginListenerHandle | undefined;
  private lastStep: Promise<unknown> = Promise.resolve();

  enableRunInBackground = false;
  isInBackground = false;

  readonly notifications: DeviceAccess = {
    isGranted: async () => (await this.service.checkPermissions()).display === 'granted',
    request: () => this.service.requestPermissions(),
  };

  initialize(enabled: boolean): void {
    this.enableRunInBackground = enabled;
  }

  enable(): Observable<unknown> {
    if (!this.isAndroid || !this.enableRunInBackground) return of(undefined);
    return this.inTurn(async () => {
      await this.listener?.remove();
      this.listener = await this.app.addListener('appStateChange', ({ isActive }) => {
        this.isInBackground = !isActive;
        if (isActive) this.runPendingTasks();
      });
      await this.service.startForegroundService(notification);
    });
  }

  disable(): Observable<unknown> {
    if (!this.isAndroid) return of(undefined);
    return this.inTurn(async () => {
      await this.listener?.remove();
      this.listener = undefined;
      this.isInBackground = false;
      this.pendingTasks.clear();
      await this.service.stopForegroundService();
    });
  }

  /** Runs a task now or, from the background, when the app is in front again. One with the same key replaces it. */
  setForegroundTask(key: string, task: ForegroundTask): void {
    if (this.isInBackground) this.pendingTasks.set(key, task);
    else void this.run(task);
  }

  private runPendingTasks(): void {
    const tasks = [...this.pendingTasks.values()];
    this.pendingTasks.clear();
    for (const task of tasks) void this.run(task);
  }

  private async run(task: ForegroundTask): Promise<void> {
    try {
      await task();
    } catch (error) {
      this.logger.error('Pending foreground task failed:', error);
    }
  }

  /** Runs one step after the other: a visit that ends while it is being set up must leave no notification. */
  private inTurn(step: () => Promise<void>): Observable<unknown> {
    return defer(() => {
      const done = this.lastStep.then(step);
      this.lastStep = done.catch(() => undefined);
      return done;
    });
  }
}
