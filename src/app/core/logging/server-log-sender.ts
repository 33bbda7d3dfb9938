/*
 * Hands stored errors to the portal's logging interface. Whoever injects the abstract
 * `ServerLogSender` gets the one `ClientLogSender`; `forwardRef` is needed because that class is
 * declared further down. Failures aren't caught here, so the monitor hears of them and keeps its
 * records.
 */
import { forwardRef, inject, Injectable, Injector } from '@angular/core';
import type { Observable } from 'rxjs';
import { ClientLogLevel } from '../../api/portal/client-log-record';
import { PortalClientLoggingApi } from '../../api/portal/portal-client-logging-api';
import type { LevelEnum, ServerLogRecord } from './server-log-record';

/** Uploads records; emits once they have arrived. */
@Injectable({ providedIn: 'root', useExisting: forwardRef(() => ClientLogSender) })
export abstract class ServerLogSender {
  abstract sendLogs(records: readonly ServerLogRecord[]): Observable<unknown>;
}

/**
 * The `Record` type makes the compiler ask for an entry here when `LevelEnum` gets a new level.
 */
const levels: Readonly<Record<LevelEnum, ClientLogLevel>> = {
  Info: ClientLogLevel.INFO,
  Warning: ClientLogLevel.WARN,
  Error: ClientLogLevel.ERROR,
};

/** Uploads errors to the patient portal. */
@Injectable({ providedIn: 'root' })
export class ClientLogSender extends ServerLogSender {
  private readonly injector = inject(Injector);

  sendLogs(records: readonly ServerLogRecord[]): Observable<unknown> {
    // Injected late, because the client's requests are themselves logged.
    const client = this.injector.get(PortalClientLoggingApi);
    // Copies each record with its time as ISO text, and leaves the stored one unchanged. A level
    // without an entry in `levels` is sent as `OFF`.
    return client.v1ClientLoggingPost(
      records.map((record) => ({
        ...record,
        timestamp: record.timestamp.toISOString(),
        level: (levels as Partial<typeof levels>)[record.level] ?? ClientLogLevel.OFF,
      })),
    );
  }
}
