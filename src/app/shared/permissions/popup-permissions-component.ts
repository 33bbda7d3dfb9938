import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { warningOutline } from 'ionicons/icons';
import { ModalHeaderComponent } from '../../base/feedback/modal-header-component';
import { openPhoneSettings } from '../../core/device/open-phone-settings';
import { StorageHelper } from '../../core/storage/storage-helper';
import { PermissionKind } from './permission-kind';

const { Camera, Microphone, CameraAndMicrophone, Photos, Notifications } = PermissionKind;

const textKeys = {
  [Camera]: 'Camera',
  [Microphone]: 'Microphone',
  [CameraAndMicrophone]: 'MICROPHONE_CAMERA',
  [Photos]: 'Photos',
  [Notifications]: 'Notifications',
};

/** The switches on the app's page in the settings of iOS. */
const switches: readonly { text: string; picture: string; kinds: readonly PermissionKind[] }[] = [
  { text: 'MICROPHONE', picture: 'apple-microphone.svg', kinds: [Microphone, CameraAndMicrophone] },
  { text: 'CAMERA', picture: 'apple-camera.svg', kinds: [Camera, CameraAndMicrophone] },
  { text: 'PHOTOS', picture: 'apple-photos.svg', kinds: [Photos] },
];

/** Says which permission the app lacks, and where in the phone's settings to allow it. */
@Component({
  selector: 'kpt-popup-permissions',
  host: { class: 'ion-page' },
  templateUrl: './popup-permissions-component.html',
  imports: [IonButton, IonCard, IonContent, IonFooter, IonIcon, IonItem, IonLabel, ModalHeaderComponent, TranslatePipe],
})
export class PopupPermissionsComponent {
  readonly permissionType = input.required<PermissionKind>();
  readonly isIOS = input.required<boolean>();
  readonly showCloseBtn = input(false);

  private readonly overlay = inject(IonModalToken);
  private readonly storage = inject(StorageHelper);
  protected readonly textKey = computed(() => textKeys[this.permissionType()]);
  protected readonly toggleKey = computed(() =>
    this.isIOS() && this.permissionType() !== Notifications ? 'IOS_SETTINGS_TOGGLE' : 'ANDROID_SETTINGS_TOGGLE',
  );
  protected readonly switches = computed(() =>
    this.isIOS() ? switches.filter(({ kinds }) => kinds.includes(this.permissionType())) : [],
  );
  protected readonly icons = { warningOutline };

  async openSettings(): Promise<void> {
    try {
      this.storage.write(StorageHelper.leftForSettingsKey, Date.now()); // a guest's way back begins there
      await openPhoneSettings();
    } finally {
      await this.overlay.dismiss(); // the notice may have no button to close it
    }
  }

  async close(): Promise<void> {
    await this.overlay.dismiss(false);
  }
}
