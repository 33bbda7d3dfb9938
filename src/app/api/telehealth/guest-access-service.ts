/*
 * Covers the guest access endpoints: routes with `linkId` address one link, the others are
 * narrowed by query or body instead.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, type Value } from '../../base/api/rest-client';
import type { GuestLinkInfo } from './guest';
import { TelehealthClient } from './telehealth-client';

@Injectable({ providedIn: 'root' })
export class GuestAccessService extends TelehealthClient {
  readonly v1GuestAccessAppointmentsGet = this.operation('GET /v1/guest-access/appointments', json(), query('ProviderUid'), query('FromDate'), query('ToDate'), query('ToDateOrDefault'));
  /**
   * Selects by `ProviderUid` and not by link, so don't mistake it for `v1GuestAccessLinkIdDelete`.
   */
  readonly v1GuestAccessDelete = this.operation('DELETE /v1/guest-access', noAccept(), query('ProviderUid'));
  /**
   * `Value[]` lets the one parameter carry several ids.
   */
  readonly v1GuestAccessGet = this.operation('GET /v1/guest-access', json(), query<Value[]>('AppointmentIds'));
  readonly v1GuestAccessLinkIdDelete = this.operation('DELETE /v1/guest-access/{linkId}', noAccept(), path('linkId'));
  readonly v1GuestAccessLinkIdGet = this.operation('GET /v1/guest-access/{linkId}', json<GuestLinkInfo>(), path('linkId'));
  /**
   * The link id is the only input; this PUT has no body.
   */
  readonly v1GuestAccessLinkIdPut = this.operation('PUT /v1/guest-access/{linkId}', json(), path('linkId'));
  readonly v1GuestAccessPost = this.operation('POST /v1/guest-access', json(), body());
}
