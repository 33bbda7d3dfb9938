/*
 * Draws a fixed notice whose one button calls an imported function, with no state and no injected
 * service.
 */
import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../base/feedback/notice-component';
import { openPhoneSettings } from './open-phone-settings';

/** Says that the phone's system is too old. It can't be closed. */
@Component({
  selector: 'kpt-unsupported-version-warning',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      [header]="'unsupportedVersion.UNSUPPORTED_OS' | translate"
      [heading]="'unsupportedVersion.UPDATED_YOUR_SYSTEM' | translate"
    >
      <p>{{ 'unsupportedVersion.unsupportedOSDescription.TO_CONTINUE_APP' | translate }}</p>
      <p class="muted">{{ 'unsupportedVersion.unsupportedOSDescription.INSTRUCTIONS' | translate }}</p>
      <ion-button expand="block" (click)="openSettings()">
        {{ 'unsupportedVersion.TAKE_ME_TO_SETTINGS' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class UnsupportedVersionWarningComponent {
  /**
   * A template can reach the members of its class but not the imports of the file, so the button
   * needs this field to call the function.
   */
  protected readonly openSettings = openPhoneSettings;
}
