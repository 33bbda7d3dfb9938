/*
 * Reads the ids of telehealth providers through a single endpoint, as strings wrapped in an
 * `ItemList` rather than a bare array.
 */
import { Injectable } from '@angular/core';
import { json } from '../../base/api/rest-client';
import type { ItemList } from '../portal/paged-result';
import { TelehealthClient } from './telehealth-client';

@Injectable({ providedIn: 'root' })
export class TelehealthProvidersService extends TelehealthClient {
  readonly v1TelehealthProvidersIdsGet = this.operation('GET /v1/telehealth/providers/ids', json<ItemList<string>>());
}
