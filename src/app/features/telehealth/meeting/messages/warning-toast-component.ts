import { Component, inject } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MobileStatusMessagesService } from './mobile-status-messages-service';

@Component({
  selector: 'kpt-warning-toast',
  imports: [IonSpinner],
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
