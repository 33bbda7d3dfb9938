/*
 * Draws the message that the service has chosen. A warning is left to the toast, which reads it
 * from the service itself; information and the end of a meeting cover the screen with the logo.
 * Only information gets a spinner and a description, and a message of one blank shows no words.
 */
import { Component, inject } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { LogoComponent } from '../../../../shared/widgets/logo-component';
import { MobileStatusMessagesService } from './mobile-status-messages-service';
import { WarningToastComponent } from './warning-toast-component';

@Component({
  selector: 'kpt-status-messages',
  imports: [IonSpinner, LogoComponent, WarningToastComponent],
  // The status element is always there: screen readers read out only what changes in it.
  template: `
    <kpt-warning-toast />
    <div role="status">
      @let current = messages.currentStatusMessage();
      @if (current && current.type !== 'warning') {
        <div class="blank full">
          <kpt-logo type="white" [width]="120" />
          @if (current.type === 'info') {
            <ion-spinner aria-hidden="true" />
          }
          @if (current.message.trim()) {
            <p class="late">{{ current.message }}</p>
          }
          @if (current.type === 'info' && current.description) {
            <p class="muted late">{{ current.description }}</p>
          }
        </div>
      }
    </div>
  `,
})
export class StatusMessagesComponent {
  /**
   * The service isn't provided in root, so a provider further up must supply it, and it must be
   * the same instance that receives the events.
   */
  protected readonly messages = inject(MobileStatusMessagesService);
}
