/*
 * Fills a modal with the patient's payments, fetched page by page through BillingService. The
 * state lives in `list`: rows, page count, busy flag and error all come from it, and the foot of
 * the list works on the same object. The template tests the error first, then a page count of 0
 * for the empty text, then a positive one for the rows, and otherwise draws placeholders. A retry
 * refreshes the list, and both the header and the footer close the modal.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { informationCircleOutline } from 'ionicons/icons';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { ModalHeaderComponent } from '../../base/feedback/modal-header-component';
import { RecentChanges } from '../../core/requests/recent-changes';
import { ListFootComponent } from '../../shared/pages/list-foot-component';
import { pageList } from '../../shared/pages/page-list';
import { RowPlaceholderComponent } from '../../shared/widgets/row-placeholder-component';
import { BillingService } from './billing-service';
import { PaymentHistoryComponent } from './payment-history-component';

/**
 * Rows per request: at 20 each, 45 payments take three requests.
 */
const pageSize = 20;

/** All that the patient has ever paid, the newest first. */
@Component({
  selector: 'kpt-payment-history-list',
  host: { class: 'ion-page' },
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonIcon,
    ListFootComponent,
    LoadFailedComponent,
    ModalHeaderComponent,
    PaymentHistoryComponent,
    RowPlaceholderComponent,
    TranslatePipe,
  ],
  template: `
    <kpt-modal-header heading="billing.PAYMENT_HISTORY_TITLE" (closed)="dismiss()" />
    <ion-content [attr.aria-busy]="list.isLoading()">
      <div class="notice ion-color-medium">
        <ion-icon [icon]="icons.informationCircleOutline" aria-hidden="true" />
        <p>{{ 'billing.APPLIED_TO_BALANCE_WARN' | translate }}</p>
      </div>
      @if (list.error()) {
        <kpt-load-failed [text]="'billing.HISTORY_FAILED' | translate" (again)="refreshData()" />
      } @else if (totalPages() === 0) {
        <p class="blank muted">{{ 'billing.NO_PAYMENT_HISTORY' | translate }}</p>
      } @else if (totalPages() > 0) {
        <ion-card role="list">
          @for (receipt of receipts(); track receipt.rid) {
            <kpt-payment-history role="listitem" [receipt]="receipt" />
          }
        </ion-card>
        <kpt-list-foot [list]="list" />
      } @else {
        @for (placeholder of [1, 2, 3]; track placeholder) {
          <ion-card><kpt-row-placeholder /></ion-card>
        }
      }
    </ion-content>
    <ion-footer>
      <ion-button expand="block" (click)="dismiss()">{{ closeText() | translate }}</ion-button>
    </ion-footer>
  `,
})
export class PaymentHistoryListComponent {
  /** A key of the dictionary. */
  readonly closeText = input('billing.BACK_TO_BILLING');

  private readonly billing = inject(BillingService);
  /**
   * Its `follow` is passed to pipe() as a bare function below, so it must work without being
   * called on this object.
   */
  private readonly recent = inject(RecentChanges);
  /**
   * Injected without a default, so creating this component fails where no overlay provides the
   * token.
   */
  private readonly overlay = inject(IonModalToken);
  /**
   * The signal stays true, as nothing else holds a reference to it here. The callback gets the
   * page number and must return that page's request.
   */
  protected readonly list = pageList(signal(true), (page) =>
    this.billing.getPaymentHistories(page, pageSize).pipe(this.recent.follow),
  );
  /**
   * Empty before the first answer as well as when nothing was ever paid. The template tells these
   * apart by totalPages, -1 or 0, so don't test the length of this instead.
   */
  protected readonly receipts = computed(() => this.list.value()?.items ?? []);
  /** -1 until the practice has answered. */
  protected readonly totalPages = computed(() => this.list.value()?.totalPages ?? -1);
  protected readonly icons = { informationCircleOutline };

  /**
   * Called by the retry button that replaces the rows after a failure.
   */
  refreshData(): void {
    this.list.refresh();
  }

  /**
   * Passes no data, so whoever opened the modal learns only that it was closed. Nothing here waits
   * for the closing to end.
   */
  protected dismiss(): void {
    void this.overlay.dismiss();
  }
}
