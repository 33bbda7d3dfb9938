import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { Overlays } from '../../../base/feedback/overlays';
import { exclusive } from '../../../base/helpers/exclusive';
import { formatMoney } from '../../../base/helpers/money-pipe';
import { toBold } from '../../../base/helpers/to-bold';
import { PaymentProcessingComponent } from './payment-processing-component';

/** The last question before money is taken. A yes opens the waiting notice, and then dismisses this one. */
@Component({
  selector: 'kpt-payment-confirmation',
  imports: [IonButton, IonSpinner, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      picture="/assets/images/pay-card.svg"
      icon=""
      [header]="'payment.CONFIRM_PAYMENT' | translate"
      [heading]="'payment.ONE_FINAL_CHECK' | translate"
    >
      <p [innerHTML]="question()"></p>
      <ion-button expand="block" [disabled]="confirm.isRunning()" (click)="confirm()">
        {{ 'payment.YES_CONFIRM_PAYMENT' | translate }}
        @if (confirm.isRunning()) {
          <ion-spinner name="crescent" aria-hidden="true" />
        }
      </ion-button>
      <ion-button expand="block" fill="clear" [disabled]="confirm.isRunning()" (click)="overlay.dismiss()">
        {{ 'payment.REVIEW_DETAILS' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class PaymentConfirmationComponent {
  /** In US dollars. */
  readonly amount = input.required<number>();
  readonly last4Digits = input.required<string>();
  /** Completes when the outcome is known. */
  readonly outcome$ = input.required<Observable<never>>();

  protected readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  protected readonly question = computed(
    () =>
      this.translate.instant('payment.PAY_WITH_BALANCE_CARD_ENDING', {
        amount: toBold(formatMoney(this.amount())),
        last4Digits: toBold(this.last4Digits()),
      }) as string,
  );

  protected readonly confirm = exclusive(() =>
    this.overlays.presentNotice(
      () => Promise.resolve(PaymentProcessingComponent),
      { outcome$: this.outcome$() },
      // both notices show the same picture
      { animated: false, whenShown: () => this.overlay.dismiss({ confirmed: true }) },
    ),
  );
}
