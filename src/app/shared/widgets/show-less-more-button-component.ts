import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Shows the rest of the short list above it, or hides it again. The host keeps `isExpanded`. */
@Component({
  selector: 'kpt-show-less-more-button',
  imports: [IonButton, TranslatePipe],
  template: `
    @if (condition()) {
      <ion-button expand="block" fill="clear" [class]="styleClass()" (click)="toggleItem.emit()">
        {{ (isExpanded() ? 'app.SEE_LESS' : 'app.SEE_MORE') | translate }}
      </ion-button>
    }
  `,
})
export class ShowLessMoreButtonComponent {
  readonly condition = input(false);
  readonly styleClass = input('');
  readonly isExpanded = input(false);
  readonly toggleItem = output();
}
