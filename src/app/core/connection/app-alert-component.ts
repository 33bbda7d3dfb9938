import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NoticeComponent } from '../../shared/feedback/notice-component';

interface AlertButton {
  text: string;
  handler?: () => void;
  cssClass?: string;
}

/** One message over everything, with one button. */
@Component({
  selector: 'kpt-app-alert',
  imports: [IonButton, NoticeComponent],
  template: `
    <kpt-notice [header]="header()" [heading]="title()">
      <p>{{ message() }}</p>
      <ion-button expand="block" [class]="btn().cssClass" (click)="btn().handler?.()">{{ btn().text }}</ion-button>
    </kpt-notice>
  `,
})
export class AppAlertComponent {
  readonly title = input('');
  readonly header = input('');
  readonly message = input('');
  readonly btn = input<AlertButton>({ text: 'OK' });
}
