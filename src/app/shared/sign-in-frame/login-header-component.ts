/*
 * Shows the logo at the start of a toolbar and, at its end, a button whose text and action both
 * come from the page. The component decides nothing itself: a tap is only passed on.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { LogoComponent } from '../widgets/logo-component';

/** The head of a signed-out page: the logo, and a button if it has a text. */
@Component({
  selector: 'kpt-login-header',
  imports: [IonButton, IonButtons, IonHeader, IonToolbar, LogoComponent, TranslatePipe],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <kpt-logo slot="start" type="transparent-with-text" [width]="80" />
        @if (buttonText(); as text) {
          <ion-buttons slot="end">
            <ion-button color="primary" (click)="buttonClicked.emit()">{{ text | translate }}</ion-button>
          </ion-buttons>
        }
      </ion-toolbar>
    </ion-header>
  `,
  styles: ':host { display: contents; }',
})
export class LoginHeaderComponent {
  readonly buttonText = input('');
  /**
   * Carries no value, as there is only one button.
   */
  readonly buttonClicked = output();
}
