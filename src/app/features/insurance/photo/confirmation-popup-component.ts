/*
 * Renders a title, an optional subtitle and two buttons, whose texts are dictionary keys that the
 * template translates. The buttons come from a pair of booleans, and the boolean of the tapped one
 * goes through close into the data that the modal is dismissed with.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';

/** Asks one question. Closes with its answer, but with nothing if the session has ended. */
@Component({
  selector: 'kpt-confirmation-popup',
  host: { class: 'blank' },
  imports: [IonButton, TranslatePipe],
  template: `
    <h2>{{ title() | translate }}</h2>
    @if (subtitle(); as subtitle) {
      <p>{{ subtitle | translate }}</p>
    }
    @for (isConfirmation of [!swapButtonOrders(), swapButtonOrders()]; track isConfirmation) {
      <ion-button
        expand="block"
        [fill]="$first ? 'solid' : 'clear'"
        [color]="isConfirmation && isDestructive() ? 'danger' : undefined"
        (click)="close(isConfirmation)"
      >
        {{ (isConfirmation ? confirmationText() : cancellationText()) | translate }}
      </ion-button>
    }
  `,
})
export class ConfirmationPopupComponent {
  readonly title = input.required<string>();
  readonly subtitle = input('');
  readonly confirmationText = input.required<string>();
  readonly cancellationText = input.required<string>();
  /**
   * False gives the pair [true, false], so the confirming button comes first and solid; true puts
   * the cancelling one there. The danger colour stays with the confirming button either way.
   */
  readonly swapButtonOrders = input(false);
  readonly isDestructive = input(false);

  private readonly overlay = inject(IonModalToken);

  protected async close(isConfirmed: boolean): Promise<void> {
    await this.overlay.dismiss({ confirmed: isConfirmed });
  }
}
