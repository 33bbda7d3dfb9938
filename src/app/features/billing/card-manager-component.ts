/*
 * Shows the patient's cards on file in a folding list, below a button for adding another. The
 * component changes no card itself: it passes the wishes to add, edit or delete on to its parent,
 * which supplies the cards through `data`. The two auto-copay inputs go unchanged to every row.
 */
import { Component, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { AutoCopayPlanDto, CardOnFile } from '../../api/portal/card';
import { FoldingListComponent, RowDirective } from '../../shared/widgets/folding-list-component';
import { RowPlaceholderComponent } from '../../shared/widgets/row-placeholder-component';
import { CreditCardItemComponent } from './credit-card-item-component';

@Component({
  selector: 'kpt-card-manager',
  imports: [
    CreditCardItemComponent,
    FoldingListComponent,
    IonButton,
    IonCard,
    IonCardContent,
    RowDirective,
    RowPlaceholderComponent,
    TranslatePipe,
  ],
  template: `
    <section>
      <header class="split">
        <h2>{{ 'billing.CARD_MANAGER' | translate }}</h2>
        <ion-button fill="clear" (click)="addNewCard.emit()">{{ 'billing.ADD_NEW_CARD' | translate }}</ion-button>
      </header>
      <ion-card>
        @if (data(); as cards) {
          @if (cards.length > 0) {
            <kpt-folding-list [maxLengthForShortView]="3" [(isExpanded)]="isExpanded">
              <kpt-credit-card-item
                *kptRow="let card of cards"
                [card]="card"
                [enableAutoCopay]="enableAutoCopay()"
                [autoCopayPlan]="autoCopayPlan()"
                (edit)="editCard.emit($event)"
                (delete)="deleteCard.emit($event)"
              />
            </kpt-folding-list>
          } @else {
            <ion-card-content>
              <p>{{ 'billing.NO_CARDS' | translate }}</p>
            </ion-card-content>
          }
        } @else {
          <kpt-row-placeholder />
        }
      </ion-card>
    </section>
  `,
})
export class CardManagerComponent {
  /** Null while loading. */
  readonly data = input.required<readonly CardOnFile[] | null>();
  /**
   * Bound both ways: the list writes it when it folds or unfolds, and the parent may set it too.
   * While false, the list is held to its short view of three.
   */
  readonly isExpanded = model(false);
  readonly enableAutoCopay = input(false);
  readonly autoCopayPlan = input<AutoCopayPlanDto | null>(null);
  readonly addNewCard = output();
  readonly editCard = output<CardOnFile>();
  /** The card's id. */
  readonly deleteCard = output<string>();
}
