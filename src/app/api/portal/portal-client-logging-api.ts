import { Injectable } from '@angular/core';
import { body, noAccept } from '../../base/api/rest-client';
import type { ClientLogRecord } from './client-log-record';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalClientLoggingApi extends PortalClient {
  readonly v1ClientLoggingPost = this.operation('POST /v1/client-logging', noAccept(), body<ClientLogRecord[]>());
  readonly v1LogsPost = this.operation('POST /v1/logs', noAccept(), body());
}
