/*
 * Asks `CompatibilityChecker` for the device's model as the notice is created and passes the name
 * through a signal to the template, whose button dismisses the modal.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../base/feedback/notice-component';
import { CompatibilityChecker } from './compatibility-checker';
import { compatibilityConstants } from './compatibility-constants';

/** Says that this device can't take part in video visits. */
@Component({
  selector: 'kpt-unsupported-device',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      [header]="'unsupportedDevice.UNSUPPORTED_DEVICE' | translate"
      [heading]="'unsupportedDevice.TH_UNVAILABLE' | translate"
    >
      @if (deviceModel(); as deviceModel) {
        <p>{{ 'unsupportedDevice.YOUR_CURRENT_DEVICE_NOT_COMPATIBLE' | translate: { deviceModel } }}</p>
      }
      <ion-button expand="block" (click)="overlay.dismiss()">
        {{ 'unsupportedDevice.I_UNDERSTAND' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class UnsupportedDeviceComponent {
  protected readonly overlay = inject(IonModalToken);
  protected readonly deviceModel = signal('');

  constructor() {
    // `inject` has to be called here, while the constructor runs: in the later callback there is
    // no injection context and it would throw. The notice doesn't wait for the answer.
    void inject(CompatibilityChecker)
      .deviceModel()
      .then((model) => {
        // A model without an entry in the table becomes "N/A", so the sentence about the device
        // still appears, with that text in place of a name.
        this.deviceModel.set(compatibilityConstants.unsupportedDevices[model] ?? 'N/A');
      });
  }
}
