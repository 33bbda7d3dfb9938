import { inject, Injectable } from '@angular/core';
import { concatMap, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { PatientBillingInfoDto } from '../../../api/portal/billing';
import type { CardOnFile, PaymentCardDto } from '../../../api/portal/card';
import { PortalBillingApi } from '../../../api/portal/portal-billing-api';
import { PortalElavonCredentialsApi } from '../../../api/portal/portal-elavon-credentials-api';
import { PortalPaymentCardsApi } from '../../../api/portal/portal-payment-cards-api';
import { OnlyOnce } from '../../../base/errors/only-once';
import { unlessGone } from '../../../base/errors/unless-gone';
import { RecentChanges, whileLate } from '../../../core/requests/recent-changes';
import { UserContextService } from '../../../core/session/user-context-service';

/** The card that pays copays from now on, by its id or its token, if there is one. */
export interface AutoPay {
  readonly payers: readonly string[];
}

/** The patient's cards as the portal keeps them, and what the card processor needs for a new one. */
@Injectable({ providedIn: 'root' })
export class PortalCardPaymentService {
  private readonly cards = inject(PortalPaymentCardsApi);
  private readonly billing = inject(PortalBillingApi);
  private readonly processor = inject(PortalElavonCredentialsApi);
  private readonly userContext = inject(UserContextService);
  private readonly adding = new OnlyOnce();
  private readonly recent = inject(RecentChanges);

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
      .pipe(
        map(({ items }) =>
          this.withNewCards(items ?? [])
            .map((card) => this.withChanges(card))
            .filter((card) => !('isDeleted' in card)),
        ),
      );
  }

  /** Emits the new card's id. */
  paymentCardsCreatePaymentCard(card: PaymentCardDto): Observable<string> {
    return this.addOnce(
      card,
      (own, patientUid) =>
        this.cards.v1PatientsPatientUidPaymentCardsPost(own, patientUid).pipe(
          map(({ id }) => id),
          tap((id) => {
            this.recent.add({ [id]: { ...own, id } }, 'new cards');
          }),
        ),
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
    const name = `new card ${card.token}`;
    const added$ = this.userContext.patientRid$.pipe(
      tap(() => {
        this.recent.add({ isSent: true }, name);
      }),
      switchMap((patientRid) => this.userContext.forPatient((patientUid) => add({ ...card, patientRid }, patientUid))),
    );
    const changed$ = this.paymentCardsGetPaymentCards().pipe(
      whileLate((cards) => 'isSent' in this.recent.of(name) && !cards.some(({ token }) => token === card.token)),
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
    const { id = '', selectedForAutoCopayPlan: _, ...changes } = card; // other requests save which card pays copays
    return this.userContext
      .forPatient((patientUid) => this.cards.v1PatientsPatientUidPaymentCardsPut(card, patientUid))
      .pipe(
        this.recent.whenSaved(changes, nameOf(id)),
        map(() => card),
      );
  }

  paymentCardsDeletePaymentCard(cardId: string): Observable<true> {
    return this.userContext
      .forPatient((patientUid) => this.cards.v1PatientsPatientUidPaymentCardsDelete(patientUid, cardId))
      .pipe(
        unlessGone(),
        this.thenLeaveOut(cardId),
        map(() => true),
      );
  }

  /** Leaves a deleted card out of the list, which may still have it. */
  thenLeaveOut<T>(cardId: string) {
    return this.recent.whenSaved<T>({ isDeleted: true }, nameOf(cardId));
  }

  /** Adds the new cards that a late list lacks. */
  private withNewCards(onFile: readonly CardOnFile[]): CardOnFile[] {
    const added = Object.values(this.recent.of<Record<string, CardOnFile>>('new cards')) as CardOnFile[];
    return [...onFile, ...added.filter((card) => !onFile.some(({ id }) => id === card.id))];
  }

  /** Puts what was just saved in place of a late answer. */
  private withChanges(card: CardOnFile): CardOnFile {
    const { payers } = this.recent.of<AutoPay>('auto-pay');
    const selectedForAutoCopayPlan = payers
      ? payers.includes(card.id) || payers.includes(card.token)
      : card.selectedForAutoCopayPlan;
    return { ...card, ...this.recent.of(nameOf(card.id)), selectedForAutoCopayPlan };
  }
}

const nameOf = (id: string) => `card ${id}`;
