/*
 * Shows the buttons for microphone and camera; `MeetingControls` supplies their state and handles
 * the taps. The microphone's text names what a tap does, while the camera's stays the same, so its
 * action is given as the `aria-label`.
 */
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { MeetingControls } from './meeting-controls';

@Component({
  selector: 'kpt-device-buttons',
  imports: [IonIcon, TranslatePipe],
  template: `
    @let microphone = controls.audioMedia();
    <button
      type="button"
      class="control"
      [class.off]="microphone.isOff"
      [disabled]="isLocked() || !microphone.isAllowed"
      (click)="controls.onToggleAudio()"
    >
      <ion-icon aria-hidden="true" [icon]="microphone.button.icon" />{{ microphone.button.text | translate }}
    </button>
    @let camera = controls.videoMedia();
    <button
      type="button"
      class="control"
      [class.off]="camera.isOff"
      [disabled]="isLocked() || !camera.isAllowed"
      [attr.aria-label]="camera.button.text | translate"
      (click)="controls.onToggleVideo()"
    >
      <ion-icon aria-hidden="true" [icon]="camera.button.icon" />{{ 'telehealth.CAMERA' | translate }}
    </button>
  `,
  styles: ':host { display: contents }',
})
export class DeviceButtonsComponent {
  /**
   * Disables both buttons, even for a device that the provider allows.
   */
  readonly isLocked = input.required<boolean>();
  /**
   * Has to be provided further up, as `MeetingControls` isn't provided in root.
   */
  protected readonly controls = inject(MeetingControls);
}
