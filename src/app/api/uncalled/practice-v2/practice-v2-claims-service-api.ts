/*
 * Declares V2 calls that post and delete line item details on one billed service of a patient's
 * claim.
 */
import { Injectable } from '@angular/core';
import { body, clientId, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2ClaimsServiceApi extends PracticeV2Client {
  /**
   * The path descriptors are not in URL order: billingId and additionalDetailNumber come before
   * patientUid and claimId. Match values by name, not by their position in the URL.
   */
  readonly v2PatientPatientUidClaimsClaimIdServiceBillingIdLineItemDetailAdditionalDetailNumberPost = this.operation(
    'POST /v2/patient/{patientUid}/claims/{claimId}/service/{billingId}/line-item-detail/{additionalDetailNumber}',
    noAccept(),
    path('billingId'),
    path('additionalDetailNumber'),
    path('patientUid'),
    path('claimId'),
    body(),
    clientId,
  );
  /**
   * Deletion is keyed by detailRid, whereas the POST uses additionalDetailNumber.
   */
  readonly v2PatientPatientUidClaimsClaimIdServiceBillingIdLineItemDetailDetailRidDelete = this.operation('DELETE /v2/patient/{patientUid}/claims/{claimId}/service/{billingId}/line-item-detail/{detailRid}', noAccept(), path('billingId'), path('detailRid'), path('patientUid'), path('claimId'), clientId);
}
