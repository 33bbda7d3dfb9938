import { Component, input } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import { MoneyPipe } from '../../base/helpers/money-pipe';
import type { AgingBucketRow } from './aging-buckets';

/** What the patient owes in all, and since when. */
@Component({
  selector: 'kpt-billing-history',
  imports: [IonCard, IonItem, IonLabel, IonSkeletonText, MoneyPipe, TranslatePipe],
  template: `
    <ion-card>
      <ion-item>
        <ion-label>
          <div class="split">
            <h3 aria-level="2">{{ 'billing.BALANCE' | translate }}</h3>
            @if (balance() === undefined) {
              <ion-skeleton-text animated style="width: 6rem; height: 28px" />
            } @else {
              <span class="amount">{{ balance()! | money }}</span>
            }
          </div>
        </ion-label>
      </ion-item>
      @for (row of data(); track row.title) {
        <ion-item>
          <ion-label>
            {{ row.title | translate }}
            <p>{{ row.chargesStatus | translate }}</p>
          </ion-label>
          @if (row.charges === undefined) {
            <ion-skeleton-text slot="end" animated style="width: 4rem" />
          } @else {
            <span slot="end" [class.muted]="row.charges <= 0">{{ row.charges | money }}</span>
          }
        </ion-item>
      }
    </ion-card>
  `,
})
export class BillingHistoryComponent {
  readonly data = input.required<readonly AgingBucketRow[]>();
  /** In US dollars; undefined while it isn't known. */
  readonly balance = input<number>();
}
