/*
 * Lists the microphones and passes a tap on to AudioInputSelectionService, which holds the list
 * and the choice. When a switch begins, that service marks the new device and emits `dismiss$`;
 * this component passes the signal on a little later as its own output, and the parent closes the
 * sheet. The switch itself may still be running by then.
 */
import { Component, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { checkmarkOutline } from 'ionicons/icons';
import { delay, map } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import type { MediaDevice } from '../../visits/telehealth-state';
import { AudioInputSelectionService } from './audio-input-selection-service';

/** The list of microphones. Shows the choice for a moment before it closes. */
@Component({
  selector: 'kpt-audio-selection',
  imports: [IonHeader, IonIcon, IonItem, IonLabel, IonToolbar, TranslatePipe],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <h2>{{ 'telehealth.popups.SELECT_AUDIO_DEVICE' | translate }}</h2>
      </ion-toolbar>
    </ion-header>
    @for (device of microphones.audioDevices(); track device.deviceId) {
      @let isSelected = device.deviceId !== '' && device.deviceId === microphones.selectedAudioId();
      <ion-item button [detail]="false" lines="none" (click)="choose(device)">
        <ion-label>{{ device.label }}</ion-label>
        @if (isSelected) {
          <ion-icon slot="end" role="img" [icon]="checkmark" [attr.aria-label]="'telehealth.IN_USE' | translate" />
        }
      </ion-item>
    }
  `,
})
export class AudioSelectionComponent {
  protected readonly microphones = inject(AudioInputSelectionService);
  private readonly logger = inject(AppLogger);

  /**
   * The 300 ms leave the moved check mark in view before the sheet closes. A tap on the microphone
   * in use starts no switch, so nothing is emitted and the list stays open.
   */
  readonly dismiss = outputFromObservable(
    this.microphones.dismiss$.pipe(
      delay(300),
      map(() => null),
    ),
  );

  protected readonly checkmark = checkmarkOutline;

  /**
   * Asks for a fresh list whenever the component is created, as devices may have been plugged in
   * or removed since the last time.
   */
  constructor() {
    this.microphones.initialize();
  }

  /**
   * The service has already dealt with the failed switch when the error arrives, so it is only
   * logged here. Without the catch it would be an unhandled rejection, as the template doesn't
   * wait for the promise.
   */
  protected choose(device: MediaDevice): void {
    this.microphones.onAudioInputSelected(device).catch((failure: unknown) => {
      this.logger.error('Failed to switch audio input device', failure);
    });
  }
}
