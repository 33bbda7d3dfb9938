/*
 * Shows guests in three steps how to join a visit through their link, and that they need no
 * credentials for it. The steps are plain data that the template loops over, and the one action is
 * the way back.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkCircleOutline, mailOutline, phonePortraitOutline, videocamOutline } from 'ionicons/icons';
import { appRoutePaths } from '../../../core/routes/app-route-paths';

@Component({
  selector: 'kpt-guest-access-instructions',
  imports: [IonButton, IonCard, IonContent, IonFooter, IonIcon, IonItem, IonLabel, TranslatePipe],
  template: `
    <ion-content>
      <h1>{{ 'telehealth.guest.TELEHEALTH_GUEST_ACCESS' | translate }}</h1>
      <p>{{ 'telehealth.guest.TO_JOIN_SESSION' | translate }}</p>
      <ion-card>
        @for (step of steps; track step.text) {
          <ion-item>
            <ion-icon slot="start" aria-hidden="true" [icon]="step.icon" />
            <ion-label>{{ 'telehealth.guest.' + step.text | translate }}</ion-label>
          </ion-item>
        }
      </ion-card>
      <div class="notice ion-color-success">
        <ion-icon aria-hidden="true" [icon]="check" />
        <p>{{ 'telehealth.guest.DO_NOT_NEED_CREDENTIALS' | translate }}</p>
      </div>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" fill="outline" (click)="goBack()">{{ 'app.BACK' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class GuestAccessInstructionsComponent {
  private readonly navigation = inject(NavController);
  /**
   * A field because the template can only reach members of the class, not the imported icon.
   */
  protected readonly check = checkmarkCircleOutline;
  /**
   * Each text is the last part of a translation key under telehealth.guest and also the key that
   * the loop tracks by, so it has to be unique and to exist in the translations.
   */
  protected readonly steps = [
    { icon: mailOutline, text: 'CLICK_ON_ACCESS_LINK' },
    { icon: phonePortraitOutline, text: 'MOBILE_APP_WILL_LAUNCH' },
    { icon: videocamOutline, text: 'ALLOW_TO_ACCESS' },
  ];

  /** Opens the sign-in page if there is no page to go back to. */
  protected async goBack(): Promise<void> {
    // The pop resolves to false if the stack has no earlier page, as when the app was opened right
    // here.
    if (!(await this.navigation.pop())) await this.navigation.navigateBack(appRoutePaths.login);
  }
}
