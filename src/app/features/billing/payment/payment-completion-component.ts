import { Component, computed, inject, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { MoneyPipe } from '../../../base/helpers/money-pipe';
import { toBold } from '../../../base/helpers/to-bold';

/** The receipt of a payment that has just gone through. A tap dismisses it with `isRead`. */
@Component({
  selector: 'kpt-payment-completion',
  imports: [IonBadge, IonButton, IonCard, IonItem, IonLabel, LocalDatePipe, MoneyPipe, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      icon="/assets/icons/completed-circle-green.svg"
      [header]="'payment.PAYMENT_COMPLETED' | translate"
      [heading]="'payment.YOU_ARE_SETTLED' | translate"
    >
      <p>{{ 'payment.PAYMENT_SUCCESSFUL' | translate }}</p>
      <ion-card class="ion-text-start">
        <ion-item>
          <ion-label>
            <h3 aria-level="2">{{ 'payment.RECEIPT' | translate }}</h3>
          </ion-label>
          <ion-badge slot="end" color="success">{{ 'payment.PAID' | translate }}</ion-badge>
        </ion-item>
        <ion-item>
          <ion-label>
            <div class="split">
              <span class="muted">{{ 'payment.DATE_OF_PAYMENT' | translate }}</span>
              <span>{{ dateOfPayment() | localDate: ('payment.DAY_FORMAT' | translate) }}</span>
            </div>
          </ion-label>
        </ion-item>
        @if (approvalCode(); as code) {
          <ion-item>
            <ion-label>
              <div class="split">
                <span class="muted">{{ 'payment.APPROVAL_CODE' | translate }}</span>
                <span>{{ code }}</span>
              </div>
            </ion-label>
          </ion-item>
        }
        <ion-item>
          <ion-label>
            <div class="split">
              <span class="muted">{{ 'payment.AMOUNT_PAID' | translate }}</span>
              <span>{{ amount() | money }}</span>
            </div>
          </ion-label>
        </ion-item>
        @if (last4Digits()) {
          <ion-item>
            <ion-label>
              <div class="split">
                <span class="muted">{{ 'payment.METHOD_OF_PAYMENT' | translate }}</span>
                <span [innerHTML]="method()"></span></div
            ></ion-label>
          </ion-item>
        }
      </ion-card>
      <ion-button expand="block" (click)="overlay.dismiss({ isRead: true })">{{
        'payment.ALL_DONE_HERE' | translate
      }}</ion-button>
    </kpt-notice>
  `,
})
export class PaymentCompletionComponent {
  readonly dateOfPayment = input.required<string>();
  readonly approvalCode = input<string | null>();
  /** In US dollars. */
  readonly amount = input.required<number>();
  readonly last4Digits = input<string | null>();

  protected readonly overlay = inject(IonModalToken);
  private readonly translate = inject(TranslateService);
  protected readonly method = computed(
    () => this.translate.instant('payment.CARD_ENDING_IN', { last4Digits: toBold(this.last4Digits() ?? '') }) as string,
  );
}
