/*
 * Shows a header, a title and a message above one button, each passed through the translate pipe.
 * A click only calls the button's handler: closing is left to that handler or to whoever presented
 * the component, as `NetworkWatch` does.
 */
import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeComponent } from '../../base/feedback/notice-component';

interface AlertButton {
  text: string;
  handler?: () => void;
  cssClass?: string;
}

/** A message with one button that covers the whole app. */
@Component({
  selector: 'kpt-app-alert',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice [header]="header() | translate" [heading]="title() | translate">
      <p>{{ message() | translate }}</p>
      <ion-button expand="block" [class]="btn().cssClass" (click)="btn().handler?.()">{{
        btn().text | translate
      }}</ion-button>
    </kpt-notice>
  `,
})
export class AppAlertComponent {
  readonly title = input('');
  readonly header = input('');
  readonly message = input('');
  /**
   * If no button is given, it reads "OK" and a click does nothing, because `handler` is missing.
   */
  readonly btn = input<AlertButton>({ text: 'OK' });
}
