/*
 * Creates an add-on charge through a single legacy endpoint, from the required body `charge`.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyAddOnChargesApi extends LegacyClient {
  readonly addOnChargesCreateAddOnCharge = this.operation('POST /api/add-on-charges', json(), required(body('charge')), apiVersion);
}
