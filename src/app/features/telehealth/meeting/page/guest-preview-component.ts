/*
 * Shows a guest their own camera picture, or a text when the camera is off, with a button for
 * leaving on top. The store's menu state decides between the two, so switching the camera
 * elsewhere changes this view as well.
 */
import { Component, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline } from 'ionicons/icons';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { SingleViewComponent } from '../tiles/single-view-component';

@Component({
  selector: 'kpt-guest-preview',
  host: { class: 'blank full' },
  imports: [IonButton, IonIcon, SingleViewComponent, TranslatePipe],
  template: `
    @if (menu().camera) {
      <kpt-single-view attendeeId="self-preview" />
    } @else {
      <p>{{ 'telehealth.guest.CAMERA_OFF' | translate }}</p>
    }
    <ion-button
      class="pill"
      fill="clear"
      color="light"
      [attr.aria-label]="'telehealth.LEAVE' | translate"
      (click)="leave.emit()"
    >
      <ion-icon aria-hidden="true" slot="icon-only" [icon]="leaveIcon" />
    </ion-button>
  `,
})
export class GuestPreviewComponent {
  /**
   * Emits on each tap without asking first, and leaves the actual leaving to the parent.
   */
  readonly leave = output();
  protected readonly menu = inject(TelehealthStore).selectSignal(TelehealthSelectors.menu);
  protected readonly leaveIcon = closeOutline;
}
