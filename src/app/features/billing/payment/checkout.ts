import { inject, Injectable, type Type } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, map, merge, type Observable, Subject, throwIfEmpty } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { PaymentReceiptDto } from '../../../api/portal/billing';
import type { PaymentCardDto } from '../../../api/portal/card';
import { TitledError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { type DateValue, isBefore, minutesToMs } from '../../../base/helpers/date-helpers';
import { AppLogger } from '../../../core/logging/app-logger';
import { SessionTokens } from '../../../core/session/session-tokens';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { BillingService } from '../billing-service';
import { PaymentCompletionComponent } from './payment-completion-component';
import { PaymentConfirmationComponent } from './payment-confirmation-component';
import { type EarlierPayment, PaymentDuplicationPopupComponent } from './payment-duplication-popup-component';
import { type PaymentOutcome, PaymentService } from './payment-service';
import { PaymentUnansweredComponent } from './payment-unanswered-component';
import { UnansweredPaymentError } from './unanswered-payment-error';

/** How long a payment is remembered that the practice's list lacks. */
const rememberedMs = minutesToMs(60);

export interface Order {
  /** In US dollars. */
  readonly amount: number;
  readonly card: PaymentCardDto;
  /** Whether to keep a new card, or the changes to a saved one, on file. */
  readonly saveCard: boolean;
  /** Absent when the patient pays the balance. */
  readonly appointment?: AppointmentDto | undefined;
  /** What the patient owes of all bills, when paying toward that. */
  readonly balance?: number;
}

export interface Payment {
  /** The `rid` that the appointment has now, if one was paid for. */
  readonly appointmentRid: number | null | undefined;
  readonly receiptClosed: Promise<unknown>;
}

/**
 * Leads the patient from "Pay" to the receipt. Takes money at most once, and says that a payment wasn't completed only
 * if it is certain that nothing was taken. Goes on if the page is left, until the patient is signed out.
 */
@Injectable({ providedIn: 'root' })
export class Checkout {
  private readonly payment = inject(PaymentService);
  private readonly billing = inject(BillingService);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);

  /**
   * Whether the patient has paid the same amount `since` then. The practice's list names the newest payment, but may
   * still lack those of the last hour.
   */
  findSame(amount: number, since: DateValue): Observable<EarlierPayment | undefined> {
    return this.billing.getPaymentHistories(1, 1).pipe(
      map(({ items }) => {
        const [newest] = items ?? [];
        if (newest?.amount === amount && !isBefore(newest.timeRecordAdded, since)) return 'listed';
        return this.paymentTimes[amount] ? 'unlisted' : undefined;
      }),
    );
  }

  async isMeantAgain({ amount, card: { last4Digits } }: Order, earlier: EarlierPayment): Promise<boolean> {
    const inputs = { amount, last4Digits, earlier };
    const answer = await this.ask<{ continue: true }>(PaymentDuplicationPopupComponent, inputs);
    return !!answer?.continue;
  }

  /** Resolves when the receipt opens or a failure was read. After a sign-out, the sign-in page tells the patient. */
  async pay(
    order: Order,
    onCardSaved: (card: PaymentCardDto) => void,
  ): Promise<Payment | 'not paid' | 'refused' | 'unknown' | 'signed out'> {
    const { amount, card, saveCard, appointment } = order;
    const isMailed = !!card.billingDetails?.email;
    const outcome$ = new Subject<never>();
    const question = { amount, last4Digits: card.last4Digits, outcome$ };
    const { [amount]: earlier } = this.paymentTimes;
    const answer = await this.ask<{ confirmed: true }>(PaymentConfirmationComponent, question);
    if (!answer?.confirmed) {
      outcome$.complete(); // closes the waiting notice, which also opens if the patient taps both buttons at once
      return 'not paid';
    }
    if (this.paymentTimes[amount] !== earlier) {
      outcome$.complete();
      // Another tab has paid this amount while the question was open.
      return (await this.isMeantAgain(order, 'unlisted')) ? this.pay(order, onCardSaved) : 'not paid';
    }
    const balancesLeft = this.storage.read(StorageHelper.balancesLeftKey);
    let outcome: PaymentOutcome | 'signed out';
    try {
      this.storage.write(StorageHelper.isPaymentUnreadKey, true);
      this.keepPaymentTime(amount, Date.now());
      this.keepPart(order); // at once: the app may be closed before the answer
      const payment$ = this.payment.processPayment(amount, card, saveCard, appointment, onCardSaved);
      outcome = await firstValueFrom(merge(payment$.pipe(throwIfEmpty()), this.signedOut()));
    } catch (failure) {
      this.logger.error('Error paying', failure);
      if (failure instanceof UnansweredPaymentError) {
        this.keepPart(order); // again: the wait may have taken two minutes
        return this.tellUnanswered(amount, outcome$);
      }
      this.tellNothingPaid(outcome$);
      // Nobody is signed in any more if the practice has refused the session: then these can't be written.
      if (this.tokens.areStored()) {
        this.keepPaymentTime(amount, earlier);
        this.storage.write(StorageHelper.balancesLeftKey, balancesLeft);
      }
      return 'refused';
    }
    if (outcome === 'signed out') return outcome;
    const [appointmentRid, receipt] = outcome;
    const receiptClosed = this.tell(PaymentCompletionComponent, receiptInputs(receipt), outcome$).then(() =>
      this.overlays.closeToasts(),
    );
    if (isMailed) void this.overlays.showDismissToast('payment.RECEIPT_SENT_TO_EMAIL', 'information');
    return { appointmentRid, receiptClosed };
  }

  /** In milliseconds since 1970, by amount. On the device, so that a closed app or another tab knows them, too. */
  private get paymentTimes(): Readonly<Record<number, number | undefined>> {
    const times = Object.entries(this.storage.read(StorageHelper.paymentTimesKey) ?? {});
    return Object.fromEntries(times.filter(([, at = 0]) => at > Date.now() - rememberedMs));
  }

  private keepPaymentTime(amount: number, at: number | undefined): void {
    this.storage.write(StorageHelper.paymentTimesKey, { ...this.paymentTimes, [amount]: at });
  }

  /** Keeps in mind that a part of the balance may be paid. Before the whole is paid again, the patient is asked. */
  private keepPart({ amount, balance = 0 }: Order): void {
    if (amount < balance && this.tokens.areStored()) this.payment.keepPayment(balance, amount);
  }

  private signedOut(): Observable<'signed out'> {
    return this.tokens.signedOut$.pipe(map(() => 'signed out' as const));
  }

  private async tellUnanswered(amount: number, outcome$: Subject<never>): Promise<'unknown' | 'signed out'> {
    const answer = await this.tell<{ showHistory: boolean }>(PaymentUnansweredComponent, { amount }, outcome$);
    if (!answer) return 'signed out';
    if (answer.showHistory)
      await this.overlays.openModal(
        () => import('../payment-history-list-component').then((m) => m.PaymentHistoryListComponent),
        { closeText: 'app.CLOSE' },
        { cssClass: 'modal-fullscreen' },
      );
    return 'unknown';
  }

  /** Shows the outcome. Undefined: a sign-out has closed the notice, so the patient may not have read it. */
  private async tell<R>(notice: Type<unknown>, inputs: Record<string, unknown>, outcome$: Subject<never>) {
    const answer = await this.present<R>(notice, inputs, outcome$);
    if (answer) this.markAsRead();
    return answer;
  }

  private markAsRead(): void {
    this.storage.delete(StorageHelper.isPaymentUnreadKey);
  }

  private tellNothingPaid(outcome$: Subject<never>): void {
    outcome$.complete();
    this.markAsRead();
    const text = (key: string) => this.translate.instant(`payment.${key}`) as string;
    tellFailure(new TitledError(text('PAYMENT_NOT_COMPLETED'), text('PLEASE_CHECK_INFORMATION')));
  }

  /** Undefined if the patient says no, goes back or follows a link. */
  private ask<R>(question: Type<unknown>, inputs: Record<string, unknown>): Promise<R | undefined> {
    return this.overlays.presentNotice<R>(() => Promise.resolve(question), inputs, { backdropDismiss: true });
  }

  /** Opens a notice, then closes the last one. The notices' code came with the page, so they open offline, too. */
  private present<R>(notice: Type<unknown>, inputs: Record<string, unknown>, last$: Subject<never>) {
    const endLast = () => {
      last$.complete();
    };
    return this.overlays
      .presentNotice<R>(() => Promise.resolve(notice), inputs, { whenShown: endLast })
      .finally(endLast);
  }
}

function receiptInputs(receipt: PaymentReceiptDto) {
  return {
    dateOfPayment: receipt.timeRecordAdded,
    approvalCode: receipt.autoPayAuthorizationCode,
    amount: receipt.amount,
    last4Digits: receipt.autoPayLast4CCNumber,
  };
}
