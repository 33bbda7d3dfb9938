/*
 * Puts a button in the bottom corner that leads to the settings route. `DefaultLayoutComponent`
 * fetches it with a dynamic import, so a static import of it elsewhere could pull it into the code
 * loaded at the start. The host's slot `fixed` is the one of `ion-content` that doesn't scroll
 * with the page.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { settingsOutline } from 'ionicons/icons';
import { appRoutePaths } from '../../core/routes/app-route-paths';

/** The button to the device's settings, hidden until somebody taps the logo quickly. */
@Component({
  selector: 'kpt-settings-button',
  host: { slot: 'fixed' },
  imports: [IonButton, IonFab, IonIcon, TranslatePipe],
  template: `
    <ion-fab vertical="bottom" horizontal="start">
      <ion-button fill="clear" [attr.aria-label]="'settings.TITLE' | translate" (click)="openSettings()">
        <ion-icon slot="icon-only" [icon]="icons.settingsOutline" aria-hidden="true" />
      </ion-button>
    </ion-fab>
  `,
  styles: ':host { display: contents; }', // `ion-fab` takes its place from the page
})
export class SettingsButtonComponent {
  private readonly navigation = inject(NavController);
  /**
   * The template sees only members of the class, so the imported icon is passed through one.
   */
  protected readonly icons = { settingsOutline };

  protected openSettings(): void {
    // Goes forward, so the signed-out page stays in the history to return to.
    void this.navigation.navigateForward(appRoutePaths.settings);
  }
}
