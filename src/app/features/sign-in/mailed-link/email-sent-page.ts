import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline } from 'ionicons/icons';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { bringDataControls } from '../bring-data-controls';
import { withReturnUrl } from '../login-query';

@Component({
  selector: 'kpt-email-sent',
  imports: [DefaultLayoutComponent, IonButton, IonIcon, LoginFooterComponent, TranslatePipe],
  template: `
    <kpt-default-layout logoType="transparent-with-text" [logoWidth]="150">
      <div class="blank full">
        <img src="assets/images/letter.svg" width="190" alt="" />
        <h1>{{ 'email-sent.EMAIL_SENT' | translate }}</h1>
        <p>{{ 'email-sent.CHECK_FOR_EMAIL_INSTRUCTIONS' | translate }}</p>
      </div>
    </kpt-default-layout>
    <kpt-login-footer>
      <ion-button expand="block" fill="outline" (click)="navigateBack()">
        <ion-icon slot="start" [icon]="icons.arrowBackOutline" aria-hidden="true" />
        {{ 'app.BACK' | translate }}
      </ion-button>
    </kpt-login-footer>
  `,
})
export class EmailSentPage {
  private readonly navigation = inject(NavController);
  protected readonly icons = { arrowBackOutline };

  constructor() {
    bringDataControls();
  }

  protected navigateBack(): void {
    void this.navigation.navigateBack(appRoutePaths.login, withReturnUrl());
  }
}
