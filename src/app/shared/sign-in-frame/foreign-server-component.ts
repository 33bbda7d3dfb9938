/*
 * Names the foreign host in an alert and offers one way out: forget the stored settings and start
 * the app again. `foreignServerWarning` loads this component only when there is such a host.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { warningOutline } from 'ionicons/icons';
import { AppSettingsService } from '../../core/config/app-settings-service';
import { StorageHelper } from '../../core/storage/storage-helper';
import { WindowService } from '../../core/window/window-service';

/** Warns that somebody has typed the address of another server on this device, which can read all that passes it. */
@Component({
  selector: 'kpt-foreign-server',
  host: { class: 'notice ion-color-danger', role: 'alert' },
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <ion-icon [icon]="icons.warningOutline" aria-hidden="true" />
    <div>
      <p style="overflow-wrap: anywhere">{{ 'settings.FOREIGN_SERVER' | translate: { host } }}</p>
      <ion-button fill="clear" class="ion-text-start" (click)="useOwnServer()">
        {{ 'settings.USE_OWN_SERVER' | translate }}
      </ion-button>
    </div>
  `,
})
export class ForeignServerComponent {
  private readonly storage = inject(StorageHelper);
  private readonly window = inject(WindowService);
  /**
   * Read once, when the component is created. It needn't follow changes, since `useOwnServer`
   * reloads the whole app.
   */
  protected readonly host = inject(AppSettingsService).getForeignHost();
  protected readonly icons = { warningOutline };

  protected useOwnServer(): void {
    // Deletes everything under the settings key, not just the address. This comes before the
    // reload, or the restarted app could still find the old settings.
    this.storage.delete(StorageHelper.appSettingsKey);
    this.window.reload();
  }
}
