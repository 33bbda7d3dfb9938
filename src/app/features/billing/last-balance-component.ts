import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonCard } from '@ionic/angular/ion-card';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import type { PaymentReceiptDto } from '../../api/portal/billing';
import { LocalDatePipe } from '../../base/helpers/local-date-pipe';
import { MoneyPipe } from '../../base/helpers/money-pipe';

/** Shows the patient's latest payment (not a balance, despite the name). */
@Component({
  selector: 'kpt-last-balance',
  imports: [IonBadge, IonCard, IonItem, IonLabel, IonSkeletonText, LocalDatePipe, MoneyPipe, TranslatePipe],
  template: `
    <ion-card>
      <ion-item>
        <ion-label>
          @if (receipt(); as receipt) {
            <div class="split">
              <div>
                <h3 aria-level="2">{{ 'billing.LAST_PAYMENT' | translate }}: {{ receipt.amount | money }}</h3>
                <p>
                  {{ receipt.timeRecordAdded | localDate: ('billing.DAY_FORMAT' | translate) }}
                  @if (receipt.autoPayAuthorizationCode; as code) {
                    · #{{ code }}
                  }
                </p>
              </div>
              <ion-badge [color]="receipt.wasApplied ? 'success' : 'warning'">
                {{ (receipt.wasApplied ? 'billing.PAID' : 'billing.PENDING') | translate }}
              </ion-badge>
            </div>
          } @else {
            <h3 aria-level="2">{{ 'billing.LAST_PAYMENT' | translate }}</h3>
            <ion-skeleton-text animated style="width: 9rem" />
          }
        </ion-label>
      </ion-item>
    </ion-card>
  `,
})
export class LastBalanceComponent {
  /** Undefined while loading. */
  readonly receipt = input<PaymentReceiptDto>();
}
