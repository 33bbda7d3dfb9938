/*
 * Declares the charge creation lookups and checks. Each is a POST with a body and a JSON result.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeCreateChargeApi extends PracticeV1Client {
  /**
   * `payer1Uid` is sent in the query, apart from the body.
   */
  readonly v1CreateChargeAuthorizationsPost = this.operation('POST /v1/create-charge/authorizations', json(), body(), clientId, query('payer1Uid'));
  readonly v1CreateChargeFeeServiceChargePost = this.operation('POST /v1/create-charge/fee-service-charge', json(), body(), clientId, query('payer1Uid'));
  /**
   * The primary variant takes no `payer1Uid`, unlike `fee-service-charge` above.
   */
  readonly v1CreateChargePrimaryFeeServiceChargePost = this.operation('POST /v1/create-charge/primary-fee-service-charge', json(), body(), clientId);
  readonly v1CreateChargePrimaryPayerPost = this.operation('POST /v1/create-charge/primary-payer', json(), body(), clientId);
  readonly v1CreateChargeValidateProspectAppointmentPost = this.operation('POST /v1/create-charge/validate-prospect-appointment', json(), body(), clientId);
}
