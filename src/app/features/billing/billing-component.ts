import { Component, computed, DestroyRef, inject, Injector, linkedSignal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, filter, forkJoin, map, type Observable, of, switchMap, take, tap } from 'rxjs';
import type { CardOnFile, PaymentCardDto } from '../../api/portal/card';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { withLoader } from '../../base/feedback/with-loader';
import { exclusive } from '../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../base/helpers/leave-ref';
import { RecentChanges } from '../../core/requests/recent-changes';
import { appRoutePaths } from '../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { pageData } from '../../shared/pages/page-data';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { toAgingBucketRows } from './aging-buckets';
import { AutoCopayFeatureFlagService } from './auto-copay-feature-flag-service';
import { AutoCopayService } from './auto-copay-service';
import { BillingHistoryComponent } from './billing-history-component';
import { BillingService } from './billing-service';
import { CardManagerComponent } from './card-manager-component';
import type { EditCardResult } from './cards/edit-card-component';
import { LastBalanceComponent } from './last-balance-component';
import { StatementListComponent } from './statement-list-component';

/** What the patient owes and has paid, the statements, and the cards on file, as far as the practice shows them. */
@Component({
  selector: 'kpt-billing',
  templateUrl: './billing-component.html',
  imports: [
    BillingHistoryComponent,
    CardManagerComponent,
    IonButton,
    IonContent,
    IonFooter,
    LastBalanceComponent,
    LoadFailedComponent,
    StatementListComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class BillingComponent extends RefreshablePage {
  private readonly billing = inject(BillingService);
  private readonly autoCopay = inject(AutoCopayService);
  private readonly autoCopayFlag = inject(AutoCopayFeatureFlagService);
  private readonly recent = inject(RecentChanges);
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(NavController);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly settings = pageData(this.isOnScreen, () =>
    forkJoin({ configs: this.billing.getBillingConfigs(), hasAutoCopay: this.autoCopayFlag.isAutoCopayEnabled() }),
  );
  /** The settings from the sign-in, used until `settings` has loaded them again. */
  private readonly knownConfigs = toSignal(inject(PracticeConfigService).config$);
  private readonly configs = computed(() => this.settings.value()?.configs ?? this.knownConfigs());
  protected readonly showBalances = computed(() => !!this.configs()?.showBalances);
  protected readonly showOnlineBillPay = computed(() => !!this.configs()?.showOnlineBillPay);
  protected readonly allowStandalonePayments = computed(() => !!this.configs()?.allowStandalonePayments);
  protected readonly enableAutoCopay = computed(
    () => !!this.settings.value()?.hasAutoCopay && this.showOnlineBillPay() && !!this.configs()?.autoCopayOn,
  );

  // All other data waits for `settings`, and is loaded again after it.
  private readonly isReady = computed(() => this.isOnScreen() && !this.settings.isLoading() && !this.settings.error());
  private readonly showsBalances = computed(() => this.isReady() && this.showBalances());
  private readonly takesCards = computed(() => this.isReady() && this.showOnlineBillPay());
  private readonly paysCopays = computed(() => this.isReady() && this.enableAutoCopay());
  protected readonly summary = pageData(this.isReady, () => this.billing.getSummary());
  protected readonly newestReceipt = pageData(this.isReady, () =>
    this.billing.getPaymentHistories(1, 1).pipe(this.recent.follow),
  );
  protected readonly balances = pageData(this.showsBalances, () => this.billing.getBalances().pipe(this.recent.follow));
  protected readonly cardsOnFile = pageData(this.takesCards, () =>
    this.billing.getPaymentCards().pipe(this.recent.follow),
  );
  private readonly billingInfo = pageData(this.takesCards, () => this.billing.getBillingInfo());
  private readonly plan = pageData(this.paysCopays, () => this.autoCopay.getAutoCopayPlan().pipe(this.recent.follow));
  private readonly areCardsLoading = computed(() =>
    [this.settings, this.cardsOnFile, this.billingInfo, this.plan].some(({ isLoading }) => isLoading()),
  );
  readonly isLoading = computed(
    () =>
      this.areCardsLoading() || [this.summary, this.newestReceipt, this.balances].some(({ isLoading }) => isLoading()),
  );

  // Undefined while loading: after a payment the old balances are wrong.
  private readonly latestBalances = computed(() =>
    this.isReady() && !this.balances.isLoading() ? this.balances.value() : undefined,
  );
  protected readonly billingHistories = computed(() => toAgingBucketRows(this.latestBalances()));
  protected readonly patientBalance = computed(() => this.latestBalances()?.patientBalance);
  /** Undefined while loading; null: the patient has never paid. */
  protected readonly lastReceipt = computed(() => {
    if (!this.isReady() || this.newestReceipt.isLoading()) return undefined;
    return this.newestReceipt.value()?.items?.[0] ?? this.summary.value()?.lastReceipt ?? null;
  });
  protected readonly statements = computed(() => {
    const summary = this.summary.value();
    return summary ? (summary.statements ?? []) : null;
  });
  protected readonly messages = computed(() => {
    const { standardMessage, dunningNote, footerMessage } = this.summary.value() ?? {};
    return [standardMessage, dunningNote, footerMessage].filter(Boolean).join('\n');
  });
  protected readonly autoCopayPlan = computed(() => this.plan.value() ?? null);
  /** Null while loading. Waits for the plan, too, which says whether the last automatic payment failed. */
  protected readonly cards = computed(() => {
    const isPlanKnown = !this.enableAutoCopay() || this.plan.value() !== undefined;
    return isPlanKnown ? (this.cardsOnFile.value() ?? null) : null;
  });
  protected readonly statementBoxExpanded = this.foldWhenLoading();
  protected readonly cardManagerExpanded = this.foldWhenLoading();

  /** Cards that couldn't be saved, by id; a new card has none. */
  private readonly unsavedCards = new Map<string | undefined, PaymentCardDto>();

  protected readonly addNewCard = exclusive(() =>
    this.saveCard(undefined, 'Creating...', (card) => this.billing.addPaymentCard(card)).pipe(
      filter(Boolean),
      tap(() => {
        this.cardManagerExpanded.set(true); // the new card is the last one
      }),
    ),
  );

  protected readonly editCard = exclusive((before: CardOnFile) =>
    this.saveCard(before, 'Modifying...', (card) => this.billing.editPaymentCard(card, before)),
  );

  protected readonly deleteCard = exclusive((cardId: string) => {
    const card = this.cards()?.find(({ id }) => id === cardId);
    const paysCopays = this.enableAutoCopay() && card?.selectedForAutoCopayPlan;
    return this.changeCards(
      'Deleting...',
      paysCopays ? this.autoCopay.deleteCardAndUnenrollAutoCopay(cardId) : this.billing.deletePaymentCard(cardId),
    );
  });

  protected readonly showPaymentHistoriesModal = exclusive(() =>
    this.overlays.openModal(
      () => import('./payment-history-list-component').then((m) => m.PaymentHistoryListComponent),
      {},
      { cssClass: 'modal-fullscreen' },
    ),
  );

  protected readonly makePayment = exclusive(() => this.navigation.navigateForward(appRoutePaths.payment));

  constructor() {
    super();
    this.billing.paymentEnded$.pipe(takeUntilDestroyed()).subscribe(() => {
      for (const part of [this.summary, this.newestReceipt, this.balances, this.cardsOnFile]) part.refresh();
    });
  }

  override refreshData(): void {
    this.settings.refresh();
  }

  /** Opens the card's form, then saves the card. Emits whether that has worked. */
  private saveCard(
    before: CardOnFile | undefined,
    text: string,
    save: (card: PaymentCardDto) => Observable<unknown>,
  ): Observable<boolean> {
    return this.askForCard(before).pipe(
      switchMap((card) =>
        this.changeCards(text, save(card)).pipe(
          tap((hasWorked) => {
            if (!hasWorked) this.unsavedCards.set(before?.id, card);
          }),
        ),
      ),
    );
  }

  /** Emits nothing if the patient cancels. */
  private askForCard(before: CardOnFile | undefined): Observable<PaymentCardDto> {
    const ask = async () => {
      void this.overlays.closeToasts(); // toasts of the last change would cover the card's form
      const unsaved = this.takeUnsaved(before?.id);
      const card = unsaved ?? before;
      const copayCard = this.cards()?.find(({ selectedForAutoCopayPlan }) => selectedForAutoCopayPlan);
      const result = await this.overlays.openModal<EditCardResult>(
        () => import('./cards/edit-card-component').then((m) => m.EditCardComponent),
        {
          ...(card && { card, updateNewCard: true }),
          isUnsaved: !!unsaved,
          ...this.billingInfo.value(),
          enableAutoCopay: this.enableAutoCopay(),
          // Only for the card that pays copays: the plan says how its last payment went.
          autoCopayPlan: copayCard && copayCard.id === card?.id ? this.autoCopayPlan() : null,
          cardSelectedForAutoCopay: copayCard,
        },
        { cssClass: 'modal-fullscreen' },
      );
      return result?.card;
    };
    const ready$ = this.areCardsLoading() ? this.whenCardsLoaded().pipe(withLoader()) : of(true);
    return ready$.pipe(
      switchMap(ask),
      filter((answer) => !!answer),
    );
  }

  /** A card that couldn't be saved comes back into the form. */
  private takeUnsaved(id: string | undefined): PaymentCardDto | undefined {
    const unsaved = this.unsavedCards.get(id);
    this.unsavedCards.delete(id);
    // A new card can be on file although the practice's answer was lost.
    const isOnFile = !id && this.cards()?.some(({ token }) => token === unsaved?.token);
    return isOnFile ? undefined : unsaved;
  }

  /** Loads the cards again, then emits whether the change has worked. */
  private changeCards(text: string, change$: Observable<unknown>): Observable<boolean> {
    return change$.pipe(
      map(() => true),
      catchError((failure: unknown) => {
        tellFailure(failure);
        return of(false);
      }),
      switchMap((hasWorked) => {
        this.recent.noteChange();
        this.cardsOnFile.refresh();
        this.plan.refresh();
        return this.whenCardsLoaded().pipe(map(() => hasWorked));
      }),
      withLoader(text),
    );
  }

  /** Emits when all data about cards is loaded, and nothing if the page is left before. */
  private whenCardsLoaded(): Observable<unknown> {
    return defer(() => toObservable(this.areCardsLoading, { injector: this.injector })).pipe(
      filter((isLoading) => !isLoading),
      take(1),
      takeUntilLeave(this.leaveRef, this.destroyRef),
    );
  }

  private foldWhenLoading() {
    return linkedSignal<boolean, boolean>({
      source: this.settings.isLoading,
      computation: (isLoading, previous) => !isLoading && !!previous?.value,
    });
  }
}
