/*
 * Shows an alert notice with two buttons, both of which close the surrounding modal. Whoever
 * opened the modal learns the choice from the dismissal data: `showHistory` is true for the
 * history button and false for the plain close. The component itself navigates nowhere.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { formatMoney } from '../../../base/helpers/money-pipe';

/** Warns against paying twice after a payment that got no answer. A tap dismisses it with `showHistory`. */
@Component({
  selector: 'kpt-payment-unanswered',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      role="alert"
      picture="/assets/images/pay-unknown.svg"
      [heading]="'payment.MAY_HAVE_GONE_THROUGH' | translate"
    >
      <p>{{ 'payment.LOOK_BEFORE_PAYING_AGAIN' | translate: { amount: money() } }}</p>
      <ion-button expand="block" (click)="overlay.dismiss({ showHistory: true })">
        {{ 'payment.SEE_HISTORY' | translate }}
      </ion-button>
      <ion-button expand="block" fill="clear" (click)="overlay.dismiss({ showHistory: false })">{{
        'app.CLOSE' | translate
      }}</ion-button>
    </kpt-notice>
  `,
})
export class PaymentUnansweredComponent {
  /** In US dollars. */
  readonly amount = input.required<number>();

  protected readonly overlay = inject(IonModalToken);
  /**
   * The template hands this finished text to the translation as `amount`, so the translated
   * sentence needs no number formatting of its own.
   */
  protected readonly money = computed(() => formatMoney(this.amount()));
}
