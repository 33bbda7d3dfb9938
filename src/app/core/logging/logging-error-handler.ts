/*
 * Splits an error that carries a list in `errors` into single log calls. The stack goes along as
 * an extra argument, as JSON text, where `ServerLogMonitor` looks for it; null and undefined are
 * logged without one.
 */
import { type ErrorHandler, inject, Injectable } from '@angular/core';
import { AppLogger } from './app-logger';

/** Logs an error, or each of several errors that arrive as one. */
@Injectable({ providedIn: 'root' })
export class LoggingErrorHandler implements ErrorHandler {
  private readonly logger = inject(AppLogger);

  handleError(error: unknown): void {
    const { errors } = (error ?? {}) as { errors?: unknown };
    for (const one of Array.isArray(errors) ? (errors as unknown[]) : [error]) {
      const { stack } = (one ?? {}) as { stack?: unknown };
      if (stack) this.logger.error(one, { stack: JSON.stringify(stack) });
      else this.logger.error(one);
    }
  }
}
