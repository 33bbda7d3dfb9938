/*
 * Passes log calls on to the shared `LogFacility`, with a level for each method and the extra
 * arguments gathered into one array. The facility finds the calling file and line by counting
 * stack frames, so each method here must call `facility.log` directly. One more helper in between
 * would make every event name this file as its origin.
 */
import { inject, Injectable } from '@angular/core';
import { LogFacility } from './log-facility';
import { LogLevel } from './log-level';

@Injectable({ providedIn: 'root' })
export class AppLogger {
  protected readonly facility = inject(LogFacility);

  /** @uncalled */
  trace(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.TRACE, message, additional);
  }

  debug(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.DEBUG, message, additional);
  }

  info(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.INFO, message, additional);
  }

  log(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.LOG, message, additional);
  }

  warn(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.WARN, message, additional);
  }

  error(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.ERROR, message, additional);
  }

  /** @uncalled */
  fatal(message: unknown, ...additional: unknown[]): void {
    this.facility.log(LogLevel.FATAL, message, additional);
  }
}
