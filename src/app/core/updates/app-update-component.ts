import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../base/feedback/notice-component';
import { tellFailure } from '../../base/feedback/tell-failure';
import { nativePort } from '../../base/native/native-port';
import { appEnvironment } from '../config/environment';
import { StorageHelper } from '../storage/storage-helper';
import { AppAlertMode } from './app-alert-mode';

interface NativeMarket {
  openStoreListing(options: { appId: string }): Promise<void>;
}

/** Says that there is a newer version of the app, or that this one no longer works. */
@Component({
  selector: 'kpt-app-update',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      [header]="(isImportant() ? 'app-update.IMPORTANT_APP_UPDATE' : 'app-update.APP_UPDATE_AVAILABLE') | translate"
      [heading]="'app-update.NEW_APP_VERSION' | translate: { version: version() }"
    >
      <p>
        {{ (isImportant() ? 'app-update.PLEASE_UPDATE_YOUR_' : 'app-update.THERE_IS_NEW_VERSION_') | translate }}
      </p>
      <ion-button expand="block" (click)="openStoreListing()">{{ 'app-update.UPDATE_NOW' | translate }}</ion-button>
      @if (!isImportant()) {
        <ion-button expand="block" fill="clear" color="medium" (click)="dismiss()">{{
          'app-update.DISMISS' | translate
        }}</ion-button>
      }
    </kpt-notice>
  `,
})
export class AppUpdateComponent {
  readonly version = input('');
  readonly mode = input<AppAlertMode>(AppAlertMode.UpdateAvailable);

  private readonly overlay = inject(IonModalToken);
  private readonly storage = inject(StorageHelper);
  private readonly isIos = inject(Platform).is('ios');
  private readonly market = nativePort<NativeMarket | null>('NativeMarket', null);
  protected readonly isImportant = computed(() => this.mode() === AppAlertMode.ImportantUpdate);

  protected async openStoreListing(): Promise<void> {
    const appId = this.isIos ? appEnvironment.IOS_APP_ID : appEnvironment.ANDROID_APP_ID;
    await this.market?.openStoreListing({ appId }).catch(tellFailure); // fails on phones without a store
  }

  protected dismiss(): void {
    this.storage.write(StorageHelper.lastSkippedVersionKey, this.version());
    void this.overlay.dismiss({ deleteChanges: false });
  }
}
