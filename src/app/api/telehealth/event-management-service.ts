/*
 * Offers the event and log endpoints of telehealth sessions as ready-made operations, each joining
 * a verb and route with the kind of answer and the parameters it takes.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../base/api/rest-client';
import type { ItemList } from '../portal/paged-result';
import type { TelehealthEventRecord } from './event-log';
import type { ParticipantSummary } from './participant';
import { TelehealthClient } from './telehealth-client';

@Injectable({ providedIn: 'root' })
export class EventManagementService extends TelehealthClient {
  readonly v1SessionsEventsGet = this.operation('GET /v1/sessions/events', json(), query('FromTime'), query('ExternalId'));
  /**
   * Takes no `FromTime` or `ExternalId`, unlike its two neighbours; `participants` can be null, so
   * check it before iterating.
   */
  readonly v1SessionsSessionIdEventsAllGet = this.operation('GET /v1/sessions/{sessionId}/events/all', json<{ participants: ParticipantSummary[] | null }>(), path('sessionId'));
  readonly v1SessionsSessionIdEventsGet = this.operation('GET /v1/sessions/{sessionId}/events', json<ItemList<unknown>>(), path('sessionId'), query('FromTime'), query('ExternalId'));
  /**
   * The entries travel wrapped in a `logs` object, not as a bare array.
   */
  readonly v1SessionsSessionIdLogsPost = this.operation('POST /v1/sessions/{sessionId}/logs', noAccept(), path('sessionId'), body<{ logs: TelehealthEventRecord[] }>());
}
