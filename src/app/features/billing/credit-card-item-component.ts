import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { cardOutline, createOutline, trashOutline } from 'ionicons/icons';
import type { AutoCopayPlanDto, CardOnFile } from '../../api/portal/card';
import { Overlays } from '../../base/feedback/overlays';
import { CardNumberPipe } from '../../base/helpers/card-number-pipe';
import { exclusive } from '../../base/helpers/exclusive';
import { ExpirationDatePipe } from '../../base/helpers/expiration-date-pipe';
import { fourDigits } from './cards/four-digits';

/** A card on file as a row, with buttons to edit and to delete it. */
@Component({
  selector: 'kpt-credit-card-item',
  imports: [CardNumberPipe, ExpirationDatePipe, IonBadge, IonButton, IonIcon, IonItem, IonLabel, TranslatePipe],
  template: `
    <ion-item>
      <ion-icon slot="start" [icon]="icons.cardOutline" aria-hidden="true" />
      <ion-label>
        <div class="split">
          <div>
            <h3>{{ card().label }}</h3>
            <p>
              @if (last4Digits(); as digits) {
                {{ digits | cardNumber }}{{ expiry() ? ',' : '' }}
              }
              @if (expiry(); as date) {
                <span class="whole">{{ 'billing.EXP' | translate }} {{ date | expirationDate: true }}</span>
              }
            </p>
            @if (paysCopays()) {
              <ion-badge [color]="autoCopayPlan()?.lastPaymentFailed ? 'danger' : 'success'">
                {{
                  (autoCopayPlan()?.lastPaymentFailed ? 'autoPayPostVisit.FAILED' : 'autoPayPostVisit.AUTO_COPAY')
                    | translate
                }}
              </ion-badge>
            }
          </div>
          <div class="row-buttons">
            <ion-button
              fill="clear"
              [attr.aria-label]="'billing.EDIT_NAMED' | translate: { name: card().label }"
              (click)="edit.emit(card())"
            >
              <ion-icon slot="icon-only" [icon]="icons.createOutline" aria-hidden="true" />
            </ion-button>
            <ion-button
              fill="clear"
              color="danger"
              [attr.aria-label]="'billing.DELETE_NAMED' | translate: { name: card().label }"
              (click)="confirmDelete()"
            >
              <ion-icon slot="icon-only" [icon]="icons.trashOutline" aria-hidden="true" />
            </ion-button>
          </div>
        </div>
      </ion-label>
    </ion-item>
  `,
  // Can't be scrolled, unlike Ionic's: a focused button at its edge would push the card's name out of the row.
  styles: 'ion-label { min-width: 0; overflow: clip; }',
})
export class CreditCardItemComponent {
  readonly card = input.required<CardOnFile>();
  readonly enableAutoCopay = input(false);
  readonly autoCopayPlan = input<AutoCopayPlanDto | null>(null);
  readonly edit = output<CardOnFile>();
  /** Emits the card's id when the patient has confirmed. */
  readonly delete = output<string>();

  protected readonly last4Digits = computed(() => fourDigits(this.card().last4Digits));
  protected readonly expiry = computed(() => fourDigits(this.card().expirationDate));
  protected readonly paysCopays = computed(() => this.enableAutoCopay() && this.card().selectedForAutoCopayPlan);
  private readonly overlays = inject(Overlays);
  private readonly row = new AbortController();
  protected readonly icons = { cardOutline, createOutline, trashOutline };

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.row.abort();
    });
  }

  protected readonly confirmDelete = exclusive(async () => {
    const { id, label, last4Digits } = this.card(); // the row may show another card by the time the patient answers
    const question = {
      header: 'Delete Card Manager Entry',
      subHeader: last4Digits ? `${label} (${last4Digits})` : label,
      message: 'Are you sure you want to permanently delete this Card Manager Entry?',
      buttons: [
        { text: 'app.NO', role: 'cancel' },
        { text: 'app.YES', role: 'destructive' },
      ],
    };
    if ((await this.overlays.askAlert(question, this.row.signal)) === 'destructive') this.delete.emit(id);
  });
}
