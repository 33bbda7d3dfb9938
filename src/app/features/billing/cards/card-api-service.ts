import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PaymentCardDto } from '../../../api/portal/card';
import { PortalCardPaymentService } from './portal-card-payment-service';

/** The requests behind the card processor's form, and all others that `PaymentCardService` in `app/uncalled/` needs. */
@Injectable({ providedIn: 'root', useExisting: PortalCardPaymentService })
export abstract class CardApiService {
  abstract elavonCredentialsGetTokenForPaymentCardTokenization(): Observable<string>;
  abstract elavonPayWithConvergeJsUrl(): Observable<string>;
  abstract paymentCardsGetPaymentCards(patientRid?: number): Observable<PaymentCardDto[]>;
  /** Emits the new card's id. */
  abstract paymentCardsCreatePaymentCard(card: PaymentCardDto): Observable<string>;
  abstract paymentCardsUpdatePaymentCard(card: PaymentCardDto): Observable<PaymentCardDto>;
  abstract paymentCardsDeletePaymentCard(cardId: string): Observable<true>;
}
