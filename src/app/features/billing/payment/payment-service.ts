import { inject, Injectable } from '@angular/core';
import {
  catchError,
  combineLatest,
  defaultIfEmpty,
  defer,
  forkJoin,
  map,
  type Observable,
  of,
  switchMap,
  tap,
} from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { PatientBillingInfoDto, PaymentReceiptDto } from '../../../api/portal/billing';
import type { CardOnFile, PaymentCardDto } from '../../../api/portal/card';
import type { PaymentResultDto } from '../../../api/portal/payment';
import { PortalPaymentsApi } from '../../../api/portal/portal-payments-api';
import { isRefusal } from '../../../base/errors/errors';
import { AppLogger } from '../../../core/logging/app-logger';
import { holdMs, RecentChanges } from '../../../core/requests/recent-changes';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { BillingService } from '../billing-service';
import { isNewCard } from '../cards/card-form-model';
import { PortalCardPaymentService } from '../cards/portal-card-payment-service';
import { UnansweredPaymentError } from './unanswered-payment-error';

export type PaymentInfo = readonly [cards: CardOnFile[], balance: number, showBalances: boolean];
/** With the `rid` that the appointment has now, if one was paid for. */
export type PaymentOutcome = readonly [appointmentRid: number | null | undefined, receipt: PaymentReceiptDto];

/** Amounts are in US dollars. */
@Injectable({ providedIn: 'root' })
export class PaymentService {
  private readonly payments = inject(PortalPaymentsApi);
  private readonly billing = inject(BillingService);
  private readonly cards = inject(PortalCardPaymentService);
  private readonly recent = inject(RecentChanges);
  private readonly userContext = inject(UserContextService);
  private readonly storage = inject(StorageHelper);
  private readonly logger = inject(AppLogger);

  /**
   * The balance is 0 if the practice shows none, and below 0 if the patient has paid too much. It is read again after
   * each change; the cards aren't, since a late list may lack the one that the patient has chosen.
   */
  getPaymentInfo(): Observable<PaymentInfo> {
    return this.billing.getBillingConfigs().pipe(
      switchMap(({ showBalances = false }) => {
        const balance$ = showBalances
          ? this.billing.getBalances().pipe(
              map(({ patientBalance }) => this.whatIsLeft(patientBalance)),
              defaultIfEmpty(0),
              this.recent.follow,
            )
          : of(0);
        return combineLatest([this.getPaymentCards(), balance$, of(showBalances)]);
      }),
    );
  }

  /** Keeps in mind that a part of the balance is paid. */
  keepPayment(balance: number, paid: number): void {
    const left = Number((balance - paid).toFixed(2));
    this.storage.write(StorageHelper.balancesLeftKey, [{ balance, left, at: Date.now() }, ...this.balancesLeft]);
  }

  /** What is left to pay if the practice answers `balance`: that may be the one before a payment. */
  private whatIsLeft(balance: number): number {
    const known = this.balancesLeft.find((one) => one.balance === balance);
    return known ? this.whatIsLeft(known.left) : balance;
  }

  /** Kept on the device, so that a closed app or another tab knows them, too. */
  private get balancesLeft() {
    return (this.storage.read(StorageHelper.balancesLeftKey) ?? []).filter(({ at }) => at > Date.now() - holdMs);
  }

  getPaymentCards(): Observable<CardOnFile[]> {
    return this.billing.getPaymentCards();
  }

  getBillingInfo(): Observable<PatientBillingInfoDto> {
    return this.billing.getBillingInfo();
  }

  /** Saves the card if wanted, and emits it as the payment needs it. Deletes a new card's empty id in `card` itself. */
  processCard(card: PaymentCardDto, save: boolean): Observable<PaymentCardDto> {
    return defer(() => {
      if (!isNewCard(card)) return save ? this.cards.paymentCardsUpdatePaymentCard(card) : of(card);
      delete card.id;
      if (!save) return of(card);
      return this.cards.paymentCardsCreatePaymentCard(card).pipe(map((id) => ({ ...card, id })));
    });
  }

  /** Calls `onCardSaved` before the money is asked for: the card stays on file even if the payment is refused. */
  processPayment(
    amount: number,
    card: PaymentCardDto,
    save: boolean,
    appointment: AppointmentDto | undefined,
    onCardSaved: (card: PaymentCardDto) => void,
  ): Observable<PaymentOutcome> {
    const end = () => {
      this.billing.paymentEnded$.next();
      this.recent.noteChange();
    };
    return forkJoin([this.processCard(card, save), this.userContext.patientRid$]).pipe(
      map(([prepared, patientRid]) => ({ ...prepared, patientRid })),
      tap((prepared) => {
        if (save) onCardSaved(prepared);
      }),
      switchMap((prepared) => this.makePayment(amount, prepared, appointment)),
      tap({ next: end, error: end }),
    );
  }

  /** Fails with an `UnansweredPaymentError` if the money may have been taken. After any other failure it wasn't. */
  makePayment(
    amount: number,
    card: PaymentCardDto,
    appointment: AppointmentDto | undefined,
  ): Observable<PaymentOutcome> {
    return this.userContext.forPatient((patientUid) =>
      this.payments
        .v1PatientsPatientUidPaymentsPost(patientUid, {
          amount,
          paymentCardDetails: card,
          ...(appointment && { appointment: { ...appointment, patientUid } }),
        })
        .pipe(
          switchMap((result) =>
            this.getReceipt(patientUid, result, amount, card).pipe(
              map((receipt) => [result.appointmentRid, receipt] as const),
            ),
          ),
          catchError((failure: unknown) => {
            throw isRefusal(failure) ? failure : new UnansweredPaymentError(failure);
          }),
        ),
    );
  }

  /** Never fails: the money is taken, and if need be the app makes a receipt of what it knows. */
  private getReceipt(
    patientUid: string,
    { rid }: PaymentResultDto,
    amount: number,
    { last4Digits }: PaymentCardDto,
  ): Observable<PaymentReceiptDto> {
    const known: PaymentReceiptDto = {
      rid,
      timeRecordAdded: new Date().toISOString(),
      amount,
      wasApplied: false,
      autoPayLast4CCNumber: last4Digits,
    };
    return this.payments.v1PatientsPatientUidPaymentReceiptsReceiptIdGet(String(rid), patientUid).pipe(
      map((receipt) => ({ ...known, ...receipt })),
      catchError((failure: unknown) => {
        this.logger.error('Error reading the receipt of a payment', failure);
        return of(known);
      }),
      defaultIfEmpty(known),
    );
  }
}
