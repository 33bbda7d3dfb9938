/*
 * Declares operations on a single service line of a claim, found through `patientUid`, `claimId`
 * and `billingId`. Line item updates add a fourth path value and use `noAccept()`, while the
 * others return JSON.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClaimsServiceApi extends PracticeV1Client {
  /**
   * Path descriptors start with `claimId` here but with `billingId` in the GET below. Neither
   * follows the URL order, so match them by name.
   */
  readonly v1PatientPatientUidClaimsClaimIdServiceBillingIdDelete = this.operation('DELETE /v1/patient/{patientUid}/claims/{claimId}/service/{billingId}', json(), path('claimId'), path('billingId'), path('patientUid'), clientId);
  readonly v1PatientPatientUidClaimsClaimIdServiceBillingIdGet = this.operation('GET /v1/patient/{patientUid}/claims/{claimId}/service/{billingId}', json(), path('billingId'), path('patientUid'), path('claimId'), clientId);
  /**
   * All four placeholders need a value: `additionalDetailNumber` selects the detail within the
   * billing line.
   */
  readonly v1PatientPatientUidClaimsClaimIdServiceBillingIdLineItemDetailAdditionalDetailNumberPut = this.operation(
    'PUT /v1/patient/{patientUid}/claims/{claimId}/service/{billingId}/line-item-detail/{additionalDetailNumber}',
    noAccept(),
    path('billingId'),
    path('additionalDetailNumber'),
    path('patientUid'),
    path('claimId'),
    body(),
    clientId,
  );
  /**
   * Takes the same inputs as the update above; only the `update-manual-cob` suffix separates them.
   */
  readonly v1PatientPatientUidClaimsClaimIdServiceBillingIdLineItemDetailAdditionalDetailNumberUpdateManualCobPut = this.operation(
    'PUT /v1/patient/{patientUid}/claims/{claimId}/service/{billingId}/line-item-detail/{additionalDetailNumber}/update-manual-cob',
    noAccept(),
    path('billingId'),
    path('additionalDetailNumber'),
    path('patientUid'),
    path('claimId'),
    body(),
    clientId,
  );
  readonly v1PatientPatientUidClaimsClaimIdServiceBillingIdPut = this.operation('PUT /v1/patient/{patientUid}/claims/{claimId}/service/{billingId}', json(), path('billingId'), path('patientUid'), path('claimId'), body(), clientId);
}
