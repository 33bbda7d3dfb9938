/*
 * Lays out the foot in a fixed order: the content that the page projects, then guest access, then
 * the user guide. Guest access is a route inside the app and goes through Ionic's navigation,
 * while the guide is a web address that `WindowService` opens.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { appEnvironment } from '../../core/config/environment';
import { appRoutePaths } from '../../core/routes/app-route-paths';
import { WindowService } from '../../core/window/window-service';
import { HideOnKeyboardShowingDirective } from '../widgets/hide-on-keyboard-showing-directive';

/** The foot of a signed-out page: the page's own buttons, and those for guests and the user guide. */
@Component({
  selector: 'kpt-login-footer',
  imports: [HideOnKeyboardShowingDirective, IonButton, IonFooter, TranslatePipe],
  template: `
    <ion-footer kptHideOnKeyboardShowing [class.ion-no-border]="hideTelehealth()">
      <ng-content />
      @if (!hideTelehealth()) {
        <ion-button fill="clear" (click)="navigateGuestAccess()">
          {{ 'telehealth.guest.GUEST_ACCESS_INSTRUCTIONS' | translate }}
        </ion-button>
      }
      <ion-button fill="clear" [expand]="hideTelehealth() ? 'block' : undefined" (click)="navigateUserGuide()">
        {{ 'login.USERS_GUIDE' | translate }}
      </ion-button>
    </ion-footer>
  `,
  styles: ':host { display: contents; }',
})
export class LoginFooterComponent {
  /**
   * Does more than hide the guest button: it also removes the footer's line and stretches the
   * guide's button to the full width. The bare attribute `hideTelehealth` counts as true.
   */
  readonly hideTelehealth = input(false, { transform: booleanAttribute });
  private readonly navigation = inject(NavController);
  private readonly window = inject(WindowService);

  protected navigateGuestAccess(): void {
    // `void` marks the promise as deliberately not awaited; nothing here depends on the end of the
    // navigation.
    void this.navigation.navigateForward(appRoutePaths.guestInstructions);
  }

  protected navigateUserGuide(): void {
    // The slash is added here, so a base address that ends in one would give two.
    this.window.openUrl(`${appEnvironment.PORTAL_BASE_URL}/users-guide`);
  }
}
