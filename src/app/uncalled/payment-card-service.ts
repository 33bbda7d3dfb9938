/*
 * Gives each patient a request cache, made on first use and kept in one map for as long as the
 * service lives. Reads go through that cache. Writes go straight to the card API, and each value
 * they emit starts a new request for the list of the card's patient, so that those who still
 * listen to `getAll` hear of the change.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import type { PaymentCardDto } from '../api/portal/card';
import { ThrottledRequestCache } from '../core/requests/throttled-request-cache';
import { CardApiService } from '../features/billing/cards/card-api-service';
import type { CardTokenResult } from '../features/billing/cards/card-token-result';
import { ElavonLightboxService } from '../features/billing/cards/elavon-lightbox-service';

/**
 * 60 minutes × 60 seconds × 1000.
 */
const cardsIntervalMs = 3_600_000;

/** Opens the card processor's form, and keeps each patient's cards for an hour. */
@Injectable({ providedIn: 'root' })
export class PaymentCardService {
  private readonly api = inject(CardApiService);
  private readonly lightbox = inject(ElavonLightboxService);
  private readonly cards = new Map<number | undefined, ThrottledRequestCache<PaymentCardDto[]>>();

  tokenize(...request: Parameters<ElavonLightboxService['getCardToken']>): Observable<CardTokenResult> {
    return this.lightbox.getCardToken(...request);
  }

  tokenizeIOS(...request: Parameters<ElavonLightboxService['getCardTokenIOS']>): Observable<CardTokenResult> {
    return this.lightbox.getCardTokenIOS(...request);
  }

  /** Emits the current list, then each newer one. */
  getAll(patientRid: number): Observable<PaymentCardDto[]> {
    return this.cardsOf(patientRid).get();
  }

  refreshPatientPaymentCards(patientRid: number | undefined): Observable<void> {
    return this.cardsOf(patientRid).refresh();
  }

  /**
   * The API answers with the new id alone, so the result is the given card with that id put in.
   */
  Add(card: PaymentCardDto): Observable<PaymentCardDto> {
    return this.api.paymentCardsCreatePaymentCard(card).pipe(
      map((id) => ({ ...card, id })),
      this.thenRefresh(card),
    );
  }

  update(card: PaymentCardDto): Observable<PaymentCardDto> {
    return this.api.paymentCardsUpdatePaymentCard(card).pipe(this.thenRefresh(card));
  }

  delete(card: PaymentCardDto & { readonly id: string }): Observable<true> {
    return this.api.paymentCardsDeletePaymentCard(card.id).pipe(this.thenRefresh(card));
  }

  /**
   * Acts on emitted values only: a write that fails leaves the cached list as it is. The caller's
   * value does not wait for the new list.
   */
  private thenRefresh<T>({ patientRid }: PaymentCardDto) {
    return tap<T>(() => {
      this.refreshPatientPaymentCards(patientRid);
    });
  }

  private cardsOf(patientRid: number | undefined): ThrottledRequestCache<PaymentCardDto[]> {
    const known = this.cards.get(patientRid);
    if (known) return known;
    const request = () => this.api.paymentCardsGetPaymentCards(patientRid);
    const cache = new ThrottledRequestCache(request, cardsIntervalMs);
    // Must be stored before it is returned, or a second `getAll` would get a cache and a request
    // of its own.
    this.cards.set(patientRid, cache);
    return cache;
  }
}
