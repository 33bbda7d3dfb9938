import { Injectable } from '@angular/core';
import { body, clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeLedgerDetailsApi extends PracticeV1Client {
  readonly v1PatientPatientUidLedgerDetailsClaimsClaimIdGet = this.operation('GET /v1/patient/{patientUid}/ledger-details/claims/{claimId}', json(), path('patientUid'), path('claimId'), clientId);
  readonly v1PatientPatientUidLedgerDetailsPost = this.operation('POST /v1/patient/{patientUid}/ledger-details', json(), path('patientUid'), body(), clientId);
}
