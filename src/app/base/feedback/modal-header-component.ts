import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline } from 'ionicons/icons';

@Component({
  selector: 'kpt-modal-header',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        @if (heading(); as key) {
          <ion-title
            ><span>{{ key | translate }}</span></ion-title
          >
        }
        <ion-buttons slot="end">
          <ion-button color="dark" [attr.aria-label]="'app.CLOSE' | translate" (click)="closed.emit()">
            <ion-icon slot="icon-only" [icon]="icons.closeOutline" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
      <ng-content />
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Part of the layout, so that the toolbar grows with a second line. */
    ion-title {
      position: static;
      height: auto;
      padding: 10px 0 10px 48px;
    }
  `,
})
export class ModalHeaderComponent {
  readonly heading = input('');
  readonly closed = output();
  protected readonly icons = { closeOutline };
}
