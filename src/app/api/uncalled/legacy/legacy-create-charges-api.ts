import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyCreateChargesApi extends LegacyClient {
  readonly createChargesCreateCharges = this.operation('POST /api/create-charges', noAccept(), required(body('charges')), apiVersion);
  readonly createChargesValidateCharge = this.operation('POST /api/create-charges/validate', json(), required(body('charge')), apiVersion);
}
