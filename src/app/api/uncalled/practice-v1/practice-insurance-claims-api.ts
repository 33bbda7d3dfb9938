import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeInsuranceClaimsApi extends PracticeV1Client {
  readonly v1InsuranceClaimsControlNumberCreationResultGet = this.operation('GET /v1/insurance-claims/{controlNumber}/creation-result', json(), path('controlNumber'), clientId);
  readonly v1InsuranceClaimsDownloadInterchangeControlNumberGet = this.operation('GET /v1/insurance-claims/download/{interchangeControlNumber}', json(), path('interchangeControlNumber'), clientId);
  readonly v1InsuranceClaimsLockstatusGet = this.operation('GET /v1/insurance-claims/lockstatus', json(), clientId);
  readonly v1InsuranceClaimsMarkClaimsAsPrintedPost = this.operation('POST /v1/insurance-claims/mark-claims-as-printed', noAccept(), body(), clientId);
  readonly v1InsuranceClaimsPost = this.operation('POST /v1/insurance-claims', json(), body(), clientId);
  readonly v1InsuranceClaimsStatusGet = this.operation('GET /v1/insurance-claims/status', json(), query('End'), query('Start'), clientId);
  readonly v1InsuranceClaimsStatusPost = this.operation('POST /v1/insurance-claims/status', noAccept(), body(), clientId);
  readonly v1InsuranceClaimsUnlockPost = this.operation('POST /v1/insurance-claims/unlock', noAccept(), clientId);
}
