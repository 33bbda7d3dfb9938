/*
 * Gives the billing screens their data and carries out what the patient does there. Requests tied
 * to a patient run inside `userContext.forPatient`, which hands the patient's uid to the callback,
 * so callers don't pass it. Changes of cards go to the card service and, where auto-pay is
 * touched, to the auto-copay service as well. Each of these changes emits `true` on success and
 * turns a failure into a `PaymentCardError`. Statements are fetched as files by path, and a bundle
 * has to be created before it can be fetched.
 */
import type { HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, filter, map, type Observable, of, Subject, switchMap, tap, throwError } from 'rxjs';
import type {
  BillingSummaryDto,
  PatientBalancesDto,
  PatientBillingInfoDto,
  PaymentReceiptDto,
} from '../../api/portal/billing';
import type { CardOnFile, PaymentCardDto } from '../../api/portal/card';
import type { PagedResult } from '../../api/portal/paged-result';
import { PortalBillingApi } from '../../api/portal/portal-billing-api';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import { PortalPaymentsApi } from '../../api/portal/portal-payments-api';
import type { PracticeConfigurationDto } from '../../api/portal/practice-configuration';
import { ToastService } from '../../base/feedback/toast-service';
import { UserContextService } from '../../core/session/user-context-service';
import { PdfViewer } from '../../shared/documents/pdf-viewer';
import { fileIn, PortalFileClient } from '../../shared/documents/portal-file-client';
import { AutoCopayService } from './auto-copay-service';
import { PortalCardPaymentService } from './cards/portal-card-payment-service';
import { PaymentCardError } from './payment-card-error';

/** What the practice lets its patients see and do about bills. */
export type BillingConfigs = {
  /**
   * Takes each setting's type from the practice's configuration and adds `undefined`, so readers
   * have to handle a setting that is absent as well as one that is off.
   */
  readonly [Name in 'showBalances' | 'showOnlineBillPay' | 'autoCopayOn' | 'allowStandalonePayments']:
    PracticeConfigurationDto[Name] | undefined;
};

@Injectable({ providedIn: 'root' })
export class BillingService {
  private readonly billing = inject(PortalBillingApi);
  private readonly payments = inject(PortalPaymentsApi);
  private readonly configItems = inject(PortalConfigItemsApi);
  private readonly cards = inject(PortalCardPaymentService);
  private readonly autoCopay = inject(AutoCopayService);
  private readonly files = inject(PortalFileClient);
  private readonly userContext = inject(UserContextService);
  private readonly pdfViewer = inject(PdfViewer);
  private readonly toasts = inject(ToastService);
  private readonly translate = inject(TranslateService);

  /** Emits when a payment has succeeded or failed. */
  readonly paymentEnded$ = new Subject<void>();

  getSummary(): Observable<BillingSummaryDto> {
    return this.userContext.forPatient((patientUid) => this.billing.v1PatientsPatientUidBillingSummaryGet(patientUid));
  }

  /** Emits nothing if the practice answers without balances. */
  getBalances(): Observable<PatientBalancesDto> {
    // `filter(Boolean)` drops a null answer and narrows the type. Balances of zero still pass,
    // because an object is truthy whatever it holds. A caller that waits for a first value must
    // expect the stream to end without one.
    return this.userContext
      .forPatient((patientUid) => this.billing.v1PatientsPatientUidBalancesGet(patientUid))
      .pipe(filter(Boolean));
  }

  /** The newest payments come first. */
  getPaymentHistories(pageNumber: number, pageSize: number): Observable<PagedResult<PaymentReceiptDto>> {
    return this.userContext.forPatient((patientUid) =>
      this.payments.v1PatientsPatientUidPaymentReceiptsGet(patientUid, pageNumber, pageSize),
    );
  }

  /** Loads the settings each time. */
  getBillingConfigs(): Observable<BillingConfigs> {
    // Copies just the four settings, so the rest of the practice's configuration doesn't reach
    // callers. An absent setting stays `undefined` and isn't turned into false.
    return this.userContext
      .forPatient((patientUid) => this.configItems.v1PatientsPatientUidPracticeConfigurationsGet(patientUid))
      .pipe(
        map(({ showBalances, showOnlineBillPay, autoCopayOn, allowStandalonePayments }) => ({
          showBalances,
          showOnlineBillPay,
          autoCopayOn,
          allowStandalonePayments,
        })),
      );
  }

  getBillingInfo(): Observable<PatientBillingInfoDto> {
    return this.cards.patientsGetPatientBillingInfo();
  }

  getPaymentCards(): Observable<CardOnFile[]> {
    return this.cards.paymentCardsGetPaymentCards();
  }

  /** Fails with a PaymentCardError, as the other changes of cards do. */
  addPaymentCard(card: PaymentCardDto): Observable<true> {
    // A card chosen for auto-pay is added and enrolled by one call, and only that way shows a
    // toast. The two branches emit different values, hence `unknown`; the `map` below makes both
    // `true`.
    const added$: Observable<unknown> = card.selectedForAutoCopayPlan
      ? this.autoCopay.addCardAndEnrollAutoCopay(card).pipe(this.say('autoPayPostVisit.ENROLLED_MESSAGE', card))
      : this.cards.paymentCardsCreatePaymentCard(card);
    return added$.pipe(
      map(() => true as const),
      catchError((failure: unknown) => throwError(() => PaymentCardError.addError(failure))),
    );
  }

  /** Saves the card, then its auto-pay. If only the second step fails, the card stays saved. */
  editPaymentCard(card: PaymentCardDto, before: CardOnFile): Observable<true> {
    // The auto-pay step starts once the update has emitted, so a failed update leaves auto-pay as
    // it was. `catchError` comes last and therefore covers both steps.
    return this.cards.paymentCardsUpdatePaymentCard(card).pipe(
      switchMap(() => this.changeAutoCopay(card, before)),
      map(() => true as const),
      catchError((failure: unknown) => throwError(() => PaymentCardError.updateError(failure))),
    );
  }

  deletePaymentCard(cardId: string): Observable<true> {
    return this.cards.paymentCardsDeletePaymentCard(cardId).pipe(
      map(() => true as const),
      catchError((failure: unknown) => throwError(() => PaymentCardError.deleteError(failure))),
    );
  }

  /** Shows a statement on the whole screen, until the patient closes it. */
  previewStatement(rid: number): Promise<void> {
    return this.pdfViewer.show(this.userContext.forPatient((patientUid) => this.downloadStatement(patientUid, rid)));
  }

  /** As one file. */
  previewAllStatements(): Observable<HttpResponse<Blob>> {
    // The POST answers with the name of the bundle, and the GET then needs that name. This doesn't
    // open the viewer: the caller receives the whole response.
    return this.userContext.forPatient((patientUid) =>
      this.billing
        .v1PatientsPatientUidStatementBundlesPost(patientUid)
        .pipe(switchMap(({ fileName }) => this.downloadBundleStatements(patientUid, fileName))),
    );
  }

  /**
   * Unwraps the file with `fileIn`, whereas `downloadBundleStatements` keeps the response around
   * it.
   */
  downloadStatement(patientUid: string, documentId: number): Observable<Blob> {
    return this.files.get(['v1', 'patients', patientUid, 'statements', String(documentId)]).pipe(map(fileIn));
  }

  downloadBundleStatements(patientUid: string, fileName: string): Observable<HttpResponse<Blob>> {
    return this.files.get(['v1', 'patients', patientUid, 'statement-bundles', fileName]);
  }

  /**
   * The negations make null, undefined and false equal: with `undefined` now and `false` before,
   * both sides are true and nothing is requested. That case must still emit a value, since
   * `editPaymentCard` maps an emission to `true`; an empty stream would end without one. Enrolling
   * takes the id from the card on file.
   */
  private changeAutoCopay(card: PaymentCardDto, before: CardOnFile): Observable<unknown> {
    if (!card.selectedForAutoCopayPlan === !before.selectedForAutoCopayPlan) return of(undefined);
    return card.selectedForAutoCopayPlan
      ? this.autoCopay.enrollAutoCopay(before.id).pipe(this.say('autoPayPostVisit.ENROLLED_MESSAGE', card))
      : this.autoCopay.unenrollAutoCopay().pipe(this.say('autoPayPostVisit.UNENROLLED_MESSAGE', card));
  }

  /**
   * Returns an operator that passes values on unchanged and shows a toast for each. The text is
   * looked up at that moment, not when the stream is built. The toast isn't awaited, so it doesn't
   * hold up the caller.
   */
  private say(key: string, { label, last4Digits }: PaymentCardDto) {
    return tap<unknown>(() => {
      const message = this.translate.instant(key, { cardName: label, last4: last4Digits }) as string;
      void this.toasts.success(message);
    });
  }
}
