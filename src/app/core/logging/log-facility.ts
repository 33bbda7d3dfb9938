import { HttpBackend, HttpClient, type HttpHandler } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { appEnvironment } from '../config/environment';
import { LogLevel } from './log-level';
import { withoutSecrets } from './without-secrets';

export interface LogEvent {
  readonly level: LogLevel;
  readonly message: unknown;
  /** The arguments after the message. */
  readonly additional: readonly unknown[];
  readonly fileName: string;
  readonly lineNumber: number;
  readonly timestamp: Date;
}

export interface LogMonitor {
  onLog(event: LogEvent): void;
}

const { logging } = appEnvironment;
/** Indexed by log level. */
const consoleMethods = ['debug', 'debug', 'info', 'log', 'warn', 'error', 'error'] as const;

/** Writes log calls to the console, to the server and to the monitors. */
@Injectable({ providedIn: 'root' })
export class LogFacility {
  // without interceptors: a failing upload must not sign anybody out
  private readonly http = new HttpClient(inject<HttpHandler>(HttpBackend));
  private readonly monitors: LogMonitor[] = [];

  registerMonitor(monitor: LogMonitor): void {
    this.monitors.push(monitor);
  }

  log(level: Exclude<LogLevel, typeof LogLevel.OFF>, message: unknown, additional: readonly unknown[]): void {
    if (level < logging.logLevel) return;
    const event: LogEvent = {
      level,
      message: withoutSecrets(message),
      additional: additional.map(withoutSecrets),
      ...caller(),
      timestamp: new Date(),
    };
    if (!logging.disableConsoleLogging) console[consoleMethods[level]](event.message, ...event.additional);
    for (const monitor of this.monitors) monitor.onLog(event);
    if (level >= LogLevel.WARN && logging.serverLoggingUrl) this.post(logging.serverLoggingUrl, event);
  }

  private post(url: string, { level, message, fileName, lineNumber, timestamp }: LogEvent): void {
    this.http
      .post(url, { level, message: textOf(message), fileName, lineNumber, timestamp }, { responseType: 'json' })
      .subscribe({ error: () => undefined });
  }
}

/** Only the text of a log message or its error: a failed request also holds the server's answer. */
export function textOf(message: unknown): string {
  const text = typeof message === 'string' ? message : (message as { message?: unknown } | null | undefined)?.message;
  return typeof text === 'string' ? text : '';
}

/** Finds the log call in the stack: above it are this function, `log` and the logger's own method. */
function caller(): Pick<LogEvent, 'fileName' | 'lineNumber'> {
  const frame = new Error().stack?.split('\n').filter((line) => /:\d+:\d+/.test(line))[3];
  const [, fileName = '', lineNumber = '0'] = /([^/\s(]+):(\d+):\d+/.exec(frame ?? '') ?? [];
  return { fileName, lineNumber: Number(lineNumber) };
}
