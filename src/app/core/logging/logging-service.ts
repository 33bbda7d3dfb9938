import { inject, Injectable, Injector } from '@angular/core';
import { whenCodeIsInReach } from '../../base/helpers/code-in-reach';
import { ConfigService } from '../config/config-service';
import { AppLogger } from './app-logger';
import type { LogEvent, LogMonitor } from './log-facility';
import { LogLevel } from './log-level';
import type { ServerLogMonitor } from './server-log-monitor';

/** The logger that also sends errors to the practice's server. */
@Injectable({ providedIn: 'root' })
export class LoggingService extends AppLogger implements LogMonitor {
  private readonly injector = inject(Injector);
  private monitor: Promise<ServerLogMonitor> | undefined;

  constructor() {
    super();
    if (!inject(ConfigService).config.serverLogging?.enabled) return;
    this.info('LoggingService: Registering log monitor');
    this.facility.registerMonitor(this);
  }

  /** Loads the monitor with the first error, which most starts don't have. */
  onLog(event: LogEvent): void {
    if (event.level < LogLevel.ERROR) return;
    const { stack } = new Error(); // read before the pause below, which loses the caller
    this.monitor ??= whenCodeIsInReach()
      .then(() => import('./server-log-monitor'))
      .then((m) => this.injector.get(m.ServerLogMonitor));
    this.monitor.then(
      (monitor) => {
        monitor.onLog({ ...event, additional: [...event.additional, { stack }] });
      },
      () => (this.monitor = undefined), // couldn't be loaded: the next error tries again
    );
  }
}
