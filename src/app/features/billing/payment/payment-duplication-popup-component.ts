import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { exclusive } from '../../../base/helpers/exclusive';
import { formatMoney } from '../../../base/helpers/money-pipe';
import { appRoutePaths } from '../../../core/routes/app-route-paths';

/** Whether the practice's list has the payment. */
export type EarlierPayment = 'listed' | 'unlisted';

/** Warns a patient who has just paid the same amount, or may have. Dismissed with `continue` if the patient wants to pay again. */
@Component({
  selector: 'kpt-payment-duplication-popup',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      picture="/assets/images/pay-receipts.svg"
      icon="/assets/icons/info.svg"
      [header]="'payment.DUPLICATE_PAYMENT' | translate"
      [heading]="'payment.ARE_YOU_SURE_MAKE_PAYMENT' | translate: { amount: money() }"
    >
      <p>{{ 'payment.CARD_ENDING_IN' | translate: { last4Digits: last4Digits() } }}</p>
      @if (earlier() === 'listed') {
        <p>
          {{ 'payment.FOUND_DUPLICATE_PAYMENT' | translate }}
          {{ 'payment.WAITING_PRACTICE_TO_PROCESS_PAYMENT' | translate }}
        </p>
      } @else {
        <p>{{ 'payment.SAME_MAY_HAVE_GONE_THROUGH' | translate }}</p>
      }
      <ion-button expand="block" [disabled]="goOn.isRunning()" (click)="backToBilling()">
        {{ 'payment.BACK_TO_BILLING' | translate }}
      </ion-button>
      <ion-button expand="block" fill="clear" [disabled]="goOn.isRunning()" (click)="goOn()">
        {{ 'payment.UNDERSTAND_TO_PAYMENT' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class PaymentDuplicationPopupComponent {
  /** In US dollars. */
  readonly amount = input.required<number>();
  readonly last4Digits = input.required<string>();
  readonly earlier = input.required<EarlierPayment>();

  private readonly overlay = inject(IonModalToken);
  private readonly navigation = inject(NavController);
  protected readonly money = computed(() => formatMoney(this.amount()));

  protected readonly goOn = exclusive(() => this.overlay.dismiss({ continue: true }));

  protected async backToBilling(): Promise<void> {
    await this.navigation.navigateRoot(appRoutePaths.billing);
    await this.overlay.dismiss();
  }
}
