/*
 * Renders one statement as a tappable row, with its name and its date in the format that the
 * translations give. A tap passes the statement's `rid` to the billing service; the row itself
 * keeps no state about the preview.
 */
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { documentTextOutline } from 'ionicons/icons';
import type { StatementDto } from '../../api/portal/billing';
import { exclusive } from '../../base/helpers/exclusive';
import { LocalDatePipe } from '../../base/helpers/local-date-pipe';
import { BillingService } from './billing-service';

/** A statement as a row; a tap shows it. */
@Component({
  selector: 'kpt-statement',
  imports: [IonIcon, IonItem, IonLabel, LocalDatePipe, TranslatePipe],
  template: `
    <ion-item button detail="true" (click)="preview()">
      <ion-icon slot="start" [icon]="icons.documentTextOutline" aria-hidden="true" />
      <ion-label>
        <h3>{{ statement().name }}</h3>
        <p>{{ 'billing.AS_OF' | translate }} {{ statement().date | localDate: ('billing.DAY_FORMAT' | translate) }}</p>
      </ion-label>
    </ion-item>
  `,
})
export class StatementComponent {
  readonly statement = input.required<StatementDto>();
  private readonly billing = inject(BillingService);
  /**
   * The input is read at the tap. Reading a required input while the class is being constructed
   * would throw, because it has no value yet.
   */
  protected readonly preview = exclusive(() => this.billing.previewStatement(this.statement().rid));
  protected readonly icons = { documentTextOutline };
}
