/*
 * Lists the places where an access code may be found and leads on to the next step. The header
 * button goes to the sign-in, the footer button to the page where the code is entered. The list in
 * between is drawn from a fixed array whose texts are parts of translation keys.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { documentTextOutline, helpCircleOutline, mailOutline } from 'ionicons/icons';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { withReturnUrl } from '../login-query';

/** Explains where a new patient finds the access code. */
@Component({
  selector: 'kpt-account-setup-instructions',
  imports: [
    DefaultLayoutComponent,
    IonButton,
    IonCard,
    IonIcon,
    IonItem,
    IonLabel,
    LoginFooterComponent,
    LoginHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <kpt-login-header buttonText="login.LOGIN" (buttonClicked)="signIn()" />
    <kpt-default-layout [showLogo]="false">
      <h1>{{ 'landing.ACTIVATE_ACCOUNT' | translate }}</h1>
      <p>{{ 'account-setup.instructions.WHAT_IT_IS' | translate }}</p>
      <ion-card>
        @for (place of places; track place.text) {
          <ion-item>
            <ion-icon slot="start" aria-hidden="true" [icon]="place.icon" />
            <ion-label>
              <h2>{{ 'account-setup.instructions.' + place.text | translate }}</h2>
              <p>{{ 'account-setup.instructions.' + place.text + '_HINT' | translate }}</p>
            </ion-label>
          </ion-item>
        }
      </ion-card>
    </kpt-default-layout>
    <kpt-login-footer hideTelehealth>
      <ion-button expand="block" (click)="navigation.navigateForward(paths.accessCode)">
        {{ 'account-setup.instructions.ENTER_CODE' | translate }}
      </ion-button>
    </kpt-login-footer>
  `,
})
export class AccountSetupInstructionsPage {
  protected readonly navigation = inject(NavController);
  /**
   * Kept as a member because a template can reach the members of its class but not an imported
   * constant.
   */
  protected readonly paths = appRoutePaths;
  /**
   * Each text completes two translation keys: ON_PAPER gives account-setup.instructions.ON_PAPER
   * for the heading and the same with _HINT for the line below. A new entry needs both
   * translations, and a text of its own because the loop tracks by it.
   */
  protected readonly places = [
    { icon: documentTextOutline, text: 'ON_PAPER' },
    { icon: mailOutline, text: 'BY_EMAIL' },
    { icon: helpCircleOutline, text: 'NO_CODE' },
  ];

  /**
   * Makes the sign-in the new root, so this page isn't left behind it on the stack. The button for
   * the code navigates forward instead, which keeps the way back here.
   */
  protected signIn(): void {
    void this.navigation.navigateRoot(appRoutePaths.loginForm, withReturnUrl());
  }
}
