import { inject, Injectable, Injector } from '@angular/core';
import { ConfigService } from '../config/config-service';
import { whenCodeIsInReach } from '../connection/code-in-reach';
import { AppLogger } from './app-logger';
import type { LogEvent, LogMonitor } from './log-facility';
import { LogLevel } from './log-level';
import type { ServerLogMonitor } from './server-log-monitor';

/** The logger whose errors also reach the practice's server; the root module puts it in the place of every `AppLogger`. */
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

  /** The monitor comes with the first error: a start that goes well needs neither it nor the client of its service. */
  onLog(event: LogEvent): void {
    if (event.level < LogLevel.ERROR) return;
    const { stack } = new Error(); // who called is known only now
    this.monitor ??= whenCodeIsInReach()
      .then(() => import('./server-log-monitor'))
      .then((m) => this.injector.get(m.ServerLogMonitor));
    this.monitor.then(
      (monitor) => {
        monitor.onLog({ ...event, additional: [...event.additional, { stack }] });
      },
      () => (this.monitor = undefined), // no connection: the next error tries again
    );
  }
}
