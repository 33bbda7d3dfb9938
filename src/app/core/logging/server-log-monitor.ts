/*
 * Keeps logged errors in memory and uploads them as a batch, at a fixed interval and when the page
 * is left. `onLog` takes an event, `captureError` turns it into a record, and `upload` sends a
 * copy of the stored records. A record leaves the store once the sender reports success, or when
 * newer ones push it out; after a failure it waits for the next upload.
 */
import type { HttpErrorResponse, HttpHeaders } from '@angular/common/http';
import { inject, Injectable, type OnDestroy } from '@angular/core';
import { ConfigService } from '../config/config-service';
import { WindowService } from '../window/window-service';
import { type LogEvent, type LogMonitor, textOf } from './log-facility';
import { LogLevel } from './log-level';
import { LevelEnum, type ServerLogRecord } from './server-log-record';
import { ServerLogSender } from './server-log-sender';
import { withoutSecrets } from './without-secrets';

/** Details of a failed request that a log call can add, as `{ type: 'unknown-error-details', value }`. */
export interface HttpFailureDetails {
  /**
   * Only the headers are taken from the request, so its body never gets into a record.
   */
  readonly request: { readonly headers: HttpHeaders };
  readonly response: HttpErrorResponse;
}

/** Only the latest errors are kept. */
const mostStored = 100;

/** Collects errors and uploads them together. */
@Injectable({ providedIn: 'root' })
export class ServerLogMonitor implements LogMonitor, OnDestroy {
  private readonly window = inject(WindowService);
  private readonly sender = inject(ServerLogSender, { optional: true });
  private readonly config = inject(ConfigService).config;
  private readonly postInterval: number;
  private readonly timer: ReturnType<typeof setInterval> | undefined;
  private storedLogs: ServerLogRecord[] = [];

  constructor() {
    const { enabled = false, postIntervalMs = 0 } = this.config.serverLogging ?? {};
    // An interval that is missing, zero or negative becomes one minute.
    this.postInterval = postIntervalMs > 0 ? postIntervalMs : 60_000;
    // Without a sender, or with server logging turned off, neither the timer nor the listener is
    // set up. Errors are still stored then, up to the limit.
    if (!this.sender || !enabled) return;
    this.timer = setInterval(() => {
      this.upload();
    }, this.postInterval);
    this.window.addEventListenerToWindow('beforeunload', this.uploadOnUnload);
  }

  ngOnDestroy(): void {
    clearInterval(this.timer);
    this.window.removeEventListenerFromWindow('beforeunload', this.uploadOnUnload);
  }

  onLog(event: LogEvent): void {
    if (event.level === LogLevel.ERROR || event.level === LogLevel.FATAL) this.captureError(event);
  }

  captureError(event: LogEvent): void {
    // The first stack in the list wins. An error's own stack, added by `LoggingErrorHandler`,
    // therefore comes before the one that `LoggingService` appends at the end.
    const stack = find(event.additional, (entry) => (entry as { stack?: unknown }).stack);
    const details = find(event.additional, (entry) => {
      const { type, value } = entry as { type?: unknown; value?: unknown };
      return type === 'unknown-error-details' ? value : undefined;
    });
    this.storedLogs.push({
      level: LevelEnum.Error,
      message: messageOf(event.message),
      stackTrace: withoutSecrets(typeof stack === 'string' ? stack : this.currentStack()),
      fileName: event.fileName,
      lineNumber: String(event.lineNumber),
      timestamp: event.timestamp,
      ...(details ? describe(details as HttpFailureDetails) : {}),
    });
    // With 101 records, the oldest is dropped.
    this.storedLogs = this.storedLogs.slice(-mostStored);
  }

  /**
   * An arrow function in a field, so that adding and removing the listener use the same function.
   * It removes itself first and thus runs once at most.
   */
  private readonly uploadOnUnload = (): void => {
    this.window.removeEventListenerFromWindow('beforeunload', this.uploadOnUnload);
    this.upload();
  };

  private upload(): void {
    const sent = [...this.storedLogs]; // a copy, since more errors may arrive during the upload
    if (sent.length === 0 || !this.sender) return;
    this.sender.sendLogs(sent).subscribe({
      // Compares the record objects themselves, not their contents, so two equal errors are still
      // told apart and one that arrived during the upload stays.
      next: () => (this.storedLogs = this.storedLogs.filter((record) => !sent.includes(record))),
      error: (failure: unknown) => {
        // Goes to the console and not to the logger, which could bring the failure back here as a
        // new error to upload.
        console.error('sending logs to server failed', failure);
      },
    });
  }

  private currentStack(): string {
    return (new Error().stack ?? '').replaceAll(this.config.APP_BASE_PATH || '\0', '');
  }
}

/** Finds something in the extra arguments of a log call, also inside a list. */
function find(entries: readonly unknown[], pick: (entry: object) => unknown): unknown {
  for (const entry of entries) {
    if (Array.isArray(entry)) return find(entry, pick);
    // Null, texts and numbers are passed over, because `pick` reads properties of an object.
    const found = entry && typeof entry === 'object' ? pick(entry) : undefined;
    if (found !== undefined) return found;
  }
  return undefined;
}

function messageOf(message: unknown): string {
  const text = textOf(message);
  if (text) return text;
  console.error('Error: no log message', message);
  return 'Error: no log message';
}

function describe({ request, response }: HttpFailureDetails): Partial<ServerLogRecord> {
  // For a request without an answer, `error` is a progress event, whose values JSON would leave
  // out because they are inherited getters; so they are read by name. If the server did answer, no
  // other part of its answer is copied.
  const { lengthComputable, loaded, total } = (response.error ?? {}) as Partial<ProgressEvent>;
  return {
    requestHeaders: headersText(request.headers),
    responseHeaders: headersText(response.headers),
    error: JSON.stringify({ lengthComputable, loaded, total }),
    status: String(response.status),
    // eslint-disable-next-line @typescript-eslint/no-deprecated -- the server's record has it
    statusText: response.statusText,
    url: withoutSecrets(response.url ?? ''),
  };
}

/** The headers without the access token. */
function headersText(headers: HttpHeaders): string {
  // Header names keep the case in which they were set, so they are compared in lower case.
  // `getAll` gives lists, as in `{"Accept":["text/html"]}`.
  const names = headers.keys().filter((name) => name.toLowerCase() !== 'authorization');
  return JSON.stringify(Object.fromEntries(names.map((name) => [name, headers.getAll(name)])));
}
