import { Component, inject } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MobileStatusMessagesService } from './mobile-status-messages-service';

@Component({
  selector: 'kpt-warning-toast',
  imports: [IonSpinner],
  // A tap on the words isn't one on the picture, which would hide the buttons that they name.
  host: { '(click)': '$event.stopPropagation()' },
  template: `
    <div role="status">
      @if (messages.warningMessage(); as warning) {
        <p class="passing">
          {{ warning }}
          @if (messages.showSpinner()) {
            <ion-spinner name="dots" aria-hidden="true" />
          }
        </p>
      }
    </div>
  `,
})
export class WarningToastComponent {
  protected readonly messages = inject(MobileStatusMessagesService);
}
