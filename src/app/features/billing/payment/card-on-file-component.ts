/*
 * Draws one of three things: the card if there is one, else a blank card of the same shape while
 * loading, else a button to add a card. It changes nothing itself; taps only emit outputs, and the
 * parent has to act on them and bind the new card. While isLoading is true the whole section is
 * inert, so not even a card that is already shown can be edited or swapped. The lines for the
 * number and the expiration date are left out when their computed value is empty.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { cardOutline, createOutline } from 'ionicons/icons';
import type { PaymentCardDto } from '../../../api/portal/card';
import { CardNumberPipe } from '../../../base/helpers/card-number-pipe';
import { ExpirationDatePipe } from '../../../base/helpers/expiration-date-pipe';
import { fourDigits } from '../cards/four-digits';

/** The card to pay with, drawn like a real one, or a button to enter the first one. */
@Component({
  selector: 'kpt-card-on-file',
  imports: [
    CardNumberPipe,
    ExpirationDatePipe,
    IonButton,
    IonCard,
    IonCardContent,
    IonIcon,
    IonItem,
    IonLabel,
    TranslatePipe,
  ],
  template: `
    <section [inert]="isLoading()">
      <header class="split">
        <h2>{{ 'payment.CARD_ON_FILE' | translate }}</h2>
        <ion-button fill="clear" [disabled]="disablePickCard()" (click)="pickCard.emit()">
          {{ 'payment.PICK_CARD' | translate }}
        </ion-button>
      </header>
      @if (card()) {
        <ion-card color="dark">
          <ion-item color="dark" lines="none">
            <ion-label>
              <h3>{{ name() }}</h3>
            </ion-label>
            <ion-button
              slot="end"
              fill="clear"
              color="light"
              [attr.aria-label]="'billing.EDIT_CARD' | translate"
              (click)="editCard.emit()"
            >
              <ion-icon slot="icon-only" [icon]="icons.createOutline" aria-hidden="true" />
            </ion-button>
          </ion-item>
          <ion-card-content>
            @if (last4Digits(); as digits) {
              <p class="amount">{{ digits | cardNumber: false }}</p>
            }
            <p class="split">
              @if (expiry(); as date) {
                <span>{{ 'billing.EXP' | translate }} {{ date | expirationDate: true }}</span>
              }
              <span aria-hidden="true">CVV ***</span>
            </p>
          </ion-card-content>
        </ion-card>
      } @else if (isLoading()) {
        <ion-card>
          <ion-item lines="none">
            <ion-label><h3>&nbsp;</h3></ion-label>
          </ion-item>
          <ion-card-content>
            <p class="amount">&nbsp;</p>
            <p>&nbsp;</p>
          </ion-card-content>
        </ion-card>
      } @else {
        <ion-card>
          <ion-item button lines="none" (click)="newCard.emit()">
            <ion-icon slot="start" [icon]="icons.cardOutline" aria-hidden="true" />
            <ion-label>{{ 'payment.ADD_CARD' | translate }}</ion-label>
          </ion-item>
        </ion-card>
      }
    </section>
  `,
})
export class CardOnFileComponent {
  /** Whether the cards are still unknown: an empty card then keeps the place. */
  readonly isLoading = input(false);
  /**
   * Wins over isLoading: a card bound during a reload stays visible. Undefined means "no card"
   * only once isLoading is false.
   */
  readonly card = input<PaymentCardDto>();
  /**
   * Affects only the button for picking another card, not those for editing or adding one.
   */
  readonly disablePickCard = input(false);
  /**
   * Like the other two outputs it carries no value, since the parent has bound the card and knows
   * it.
   */
  readonly pickCard = output();
  /**
   * Emitted only from a drawn card, so `card` is set at that moment.
   */
  readonly editCard = output();
  /**
   * Emitted only when there is no card and loading is over.
   */
  readonly newCard = output();

  protected readonly last4Digits = computed(() => fourDigits(this.card()?.last4Digits));
  /**
   * Same path as the digits above, so a card without a usable date shows no expiration text rather
   * than a label with nothing after it.
   */
  protected readonly expiry = computed(() => fourDigits(this.card()?.expirationDate));
  /**
   * The empty object lets the destructuring work without a card or billing details. Filtering
   * before the join avoids stray spaces: "Ann" without a last name gives "Ann", and two absent
   * names give an empty heading.
   */
  protected readonly name = computed(() => {
    const { firstName, lastName } = this.card()?.billingDetails ?? {};
    return [firstName, lastName].filter(Boolean).join(' ');
  });
  protected readonly icons = { cardOutline, createOutline };
}
