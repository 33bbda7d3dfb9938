/*
 * Declares four POST calls under /v1/transfer-billing-service, all scoped to one patient. The
 * first two take a body and expect JSON back, while the two that perform a transfer take their ids
 * from the query string and are declared with noAccept().
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTransferBillingServiceApi extends PracticeV1Client {
  readonly v1TransferBillingServicePatientPatientUidClaimsForEncounterTransferPost = this.operation('POST /v1/transfer-billing-service/patient/{patientUid}/claims-for-encounter-transfer', json(), path('patientUid'), body(), clientId);
  readonly v1TransferBillingServicePatientPatientUidPrimaryChargesForAddOnTransferPost = this.operation('POST /v1/transfer-billing-service/patient/{patientUid}/primary-charges-for-add-on-transfer', json(), path('patientUid'), body(), clientId);
  /**
   * No body is declared: source and destination are told apart only by their query names.
   */
  readonly v1TransferBillingServicePatientPatientUidTransferAddOnServicePost = this.operation('POST /v1/transfer-billing-service/patient/{patientUid}/transfer-add-on-service', noAccept(), path('patientUid'), query('sourceBillingId'), query('destinationBillingId'), clientId);
  /**
   * The two ids differ in kind: a primary charge's billing id is the source, a claim id the
   * destination.
   */
  readonly v1TransferBillingServicePatientPatientUidTransferEncounterPost = this.operation('POST /v1/transfer-billing-service/patient/{patientUid}/transfer-encounter', noAccept(), path('patientUid'), query('sourcePrimaryChargeBillingId'), query('destinationClaimId'), clientId);
}
