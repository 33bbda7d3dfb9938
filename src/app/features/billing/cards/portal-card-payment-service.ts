import { inject, Injectable } from '@angular/core';
import { concatMap, map, type Observable, of, switchMap } from 'rxjs';
import type { PatientBillingInfoDto } from '../../../api/portal/billing';
import type { CardOnFile, PaymentCardDto } from '../../../api/portal/card';
import { PortalBillingApi } from '../../../api/portal/portal-billing-api';
import { PortalElavonCredentialsApi } from '../../../api/portal/portal-elavon-credentials-api';
import { PortalPaymentCardsApi } from '../../../api/portal/portal-payment-cards-api';
import { OnlyOnce } from '../../../base/errors/only-once';
import { JustSaved } from '../../../core/requests/just-saved';
import { SessionTokens } from '../../../core/session/session-tokens';
import { UserContextService } from '../../../core/session/user-context-service';

/** The patient's cards as the portal keeps them, and what the card processor needs for a new one. */
@Injectable({ providedIn: 'root' })
export class PortalCardPaymentService {
  private readonly cards = inject(PortalPaymentCardsApi);
  private readonly billing = inject(PortalBillingApi);
  private readonly processor = inject(PortalElavonCredentialsApi);
  private readonly userContext = inject(UserContextService);
  private readonly adding = new OnlyOnce();
  private readonly justSaved = new JustSaved<CardOnFile>((one, other) => JSON.stringify(one) === JSON.stringify(other));

  constructor() {
    inject(SessionTokens).signedOut$.subscribe(() => {
      this.justSaved.clear();
    });
  }

  /** A token that opens the processor's card form once. */
  elavonCredentialsGetTokenForPaymentCardTokenization(): Observable<string> {
    return this.userContext.forPatient((patientUid) => this.processor.v1PatientsPatientUidPaymentTokensGet(patientUid));
  }

  /** The address of the script that shows the processor's card form. */
  elavonPayWithConvergeJsUrl(): Observable<string> {
    return this.userContext.forPatient((patientUid) =>
      this.processor.v1PatientsPatientUidPaywithconvergejsUrlGet(patientUid),
    );
  }

  /** The address of the processor's other script, which no screen uses. @uncalled */
  elavonCheckoutJsUrl(): Observable<string> {
    return this.userContext.forPatient((patientUid) => this.processor.v1PatientsPatientUidCheckoutjsUrlGet(patientUid));
  }

  patientsGetPatientBillingInfo(): Observable<PatientBillingInfoDto> {
    return this.userContext.forPatient((patientUid) => this.billing.v1PatientsPatientUidBillingInfoGet(patientUid));
  }

  paymentCardsGetPaymentCards(): Observable<CardOnFile[]> {
    return this.userContext
      .forPatient((patientUid) => this.cards.v1PatientsPatientUidPaymentCardsGet(patientUid))
      .pipe(map(({ items }) => (items ?? []).map((card) => this.justSaved.latest(card.id, card))));
  }

  /** Emits the new card's id. */
  paymentCardsCreatePaymentCard(card: PaymentCardDto): Observable<string> {
    return this.addOnce(
      card,
      (own, patientUid) => this.cards.v1PatientsPatientUidPaymentCardsPost(own, patientUid).pipe(map(({ id }) => id)),
      (id) => of(id),
    );
  }

  /**
   * Calls `add` to put a new card on the patient's file. If an earlier request did so and its answer got lost, updates
   * that card instead, and calls `whenThere` for the other things that `add` does.
   */
  addOnce<T>(
    card: PaymentCardDto,
    add: (card: PaymentCardDto, patientUid: string) => Observable<T>,
    whenThere: (id: string) => Observable<T>,
  ): Observable<T> {
    const added$ = this.userContext.patientRid$.pipe(
      switchMap((patientRid) => this.userContext.forPatient((patientUid) => add({ ...card, patientRid }, patientUid))),
    );
    const changed$ = this.paymentCardsGetPaymentCards().pipe(
      concatMap((cards) => cards.filter(({ token }) => token === card.token).slice(-1)),
      switchMap((onFile) =>
        this.paymentCardsUpdatePaymentCard({ ...onFile, ...card, id: onFile.id }).pipe(
          switchMap(() => whenThere(onFile.id)),
        ),
      ),
    );
    return this.adding.run(added$, changed$);
  }

  paymentCardsUpdatePaymentCard(card: PaymentCardDto): Observable<PaymentCardDto> {
    return this.userContext
      .forPatient((patientUid) => this.cards.v1PatientsPatientUidPaymentCardsPut(card, patientUid))
      .pipe(
        map(() => {
          // Which card pays copays is saved by other requests.
          const { id = '', selectedForAutoCopayPlan: _, ...changes } = card;
          this.justSaved.add(id, changes);
          return card;
        }),
      );
  }

  /** Remembers that this card pays copays from now on, or none of those on file. */
  keepAutoCopay(cardId?: string): void {
    for (const id of this.justSaved.keys()) this.justSaved.add(id, { selectedForAutoCopayPlan: id === cardId });
  }

  paymentCardsDeletePaymentCard(cardId: string): Observable<true> {
    return this.userContext
      .forPatient((patientUid) => this.cards.v1PatientsPatientUidPaymentCardsDelete(patientUid, cardId))
      .pipe(map(() => true));
  }
}
