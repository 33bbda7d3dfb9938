/*
 * Declares the create, read, update, delete and history calls for payment cards. The list is
 * selected by a required patientRid in the query.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPaymentCardsApi extends LegacyClient {
  readonly paymentCardsCreatePaymentCard = this.operation('POST /api/payment-cards', json(), required(body('paymentCard')), apiVersion);
  readonly paymentCardsDeletePaymentCard = this.operation('DELETE /api/payment-cards/{cardId}', noAccept(), path('cardId'), apiVersion);
  /**
   * The placeholder is called key here and cardId in the delete call; the name given to path
   * repeats the one in braces.
   */
  readonly paymentCardsGetHistory = this.operation('GET /api/payment-cards/{key}/history', json(), path('key'), apiVersion);
  readonly paymentCardsGetPaymentCards = this.operation('GET /api/payment-cards', json(), required(query('patientRid')), apiVersion);
  /**
   * The route has no card id, so the body has to identify the card being updated.
   */
  readonly paymentCardsUpdatePaymentCard = this.operation('PUT /api/payment-cards', json(), required(body('paymentCard')), apiVersion);
}
