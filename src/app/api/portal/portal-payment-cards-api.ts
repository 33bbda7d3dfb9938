/*
 * Describes reading, adding, changing and removing a patient's cards on file, all under one
 * address that differs only by verb.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required } from '../../base/api/rest-client';
import type { CardOnFile, PaymentCardDto } from './card';
import type { ItemList } from './paged-result';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalPaymentCardsApi extends PortalClient {
  /**
   * The card is named in the query, not in the path, and is required.
   */
  readonly v1PatientsPatientUidPaymentCardsDelete = this.operation('DELETE /v1/patients/{patientUid}/payment-cards', noAccept(), path('patientUid'), required(query<string>('cardId')));
  readonly v1PatientsPatientUidPaymentCardsGet = this.operation('GET /v1/patients/{patientUid}/payment-cards', json<ItemList<CardOnFile>>(), path('patientUid'));
  /**
   * Answers with an id alone, not with the stored card.
   */
  readonly v1PatientsPatientUidPaymentCardsPost = this.operation('POST /v1/patients/{patientUid}/payment-cards', json<{ id: string }>(), required(body<PaymentCardDto>()), path('patientUid'));
  /**
   * The address names just the patient, so the card meant has to follow from the body.
   */
  readonly v1PatientsPatientUidPaymentCardsPut = this.operation('PUT /v1/patients/{patientUid}/payment-cards', noAccept(), required(body<PaymentCardDto>()), path('patientUid'));
}
