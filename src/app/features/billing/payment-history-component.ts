/*
 * Renders one receipt as a list item, with its day on one side and its amount on the other. The
 * flag wasApplied alone decides the color, the icon and whether the word for pending appears. A
 * paid row says so only by its icon, which therefore has a label for screen readers; a pending row
 * says so in words, so its icon is hidden from them. The last row among its siblings loses its
 * lower border.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonText } from '@ionic/angular/ion-text';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkCircleOutline, removeCircleOutline } from 'ionicons/icons';
import type { PaymentReceiptDto } from '../../api/portal/billing';
import { LocalDatePipe } from '../../base/helpers/local-date-pipe';
import { MoneyPipe } from '../../base/helpers/money-pipe';

/** A payment as a row. */
@Component({
  selector: 'kpt-payment-history',
  imports: [IonIcon, IonItem, IonLabel, IonText, LocalDatePipe, MoneyPipe, TranslatePipe],
  template: `
    <ion-item>
      <ion-label>
        <div class="split">
          <div>
            {{ receipt().timeRecordAdded | localDate: ('billing.DAY_FORMAT' | translate) }}
            @if (!receipt().wasApplied) {
              <p>{{ 'billing.PENDING' | translate }}</p>
            }
          </div>
          @if (receipt().wasApplied) {
            <ion-text class="split" color="success">
              {{ receipt().amount | money }}
              <ion-icon
                [icon]="icons.checkmarkCircleOutline"
                role="img"
                [attr.aria-label]="'billing.PAID' | translate"
              />
            </ion-text>
          } @else {
            <ion-text class="split" color="warning">
              {{ receipt().amount | money }}
              <ion-icon [icon]="icons.removeCircleOutline" aria-hidden="true" />
            </ion-text>
          }
        </div>
      </ion-label>
    </ion-item>
  `,
  styles: ':host(:last-child) > ion-item { --inner-border-width: 0; }',
})
export class PaymentHistoryComponent {
  /**
   * Required, so the template can read the fields without a check for undefined.
   */
  readonly receipt = input.required<PaymentReceiptDto>();
  /**
   * A template sees only members of its class, not imports, so the icons need this field.
   */
  protected readonly icons = { checkmarkCircleOutline, removeCircleOutline };
}
