/*
 * Declares one JSON POST for primary add-on charges, whose input travels in the body next to the
 * `clientId` descriptor.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAddOnChargesApi extends PracticeV1Client {
  readonly v1AddOnChargesPrimaryChargesPost = this.operation('POST /v1/add-on-charges/primary-charges', json(), body(), clientId);
}
