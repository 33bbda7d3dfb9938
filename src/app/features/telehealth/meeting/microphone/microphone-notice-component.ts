/*
 * Turns the microphone selected in the store into a short-lived pill with the device's label, in
 * an element whose status role lets screen readers announce it. The stream from the store is
 * filtered first, then `clearAfter` limits how long a value stays, and the template reads the
 * resulting signal.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { micOutline } from 'ionicons/icons';
import { skip, skipWhile } from 'rxjs';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { clearAfter } from '../messages/clear-after';

const selectedAudioInputDismissMs = 3000;

/** Shows for a moment which microphone the visit has changed to, except for the first one. */
@Component({
  selector: 'kpt-microphone-notice',
  host: { role: 'status' },
  imports: [IonIcon],
  template: `
    @if (selectedAudioInput(); as device) {
      <p class="pill news">
        <ion-icon aria-hidden="true" [icon]="microphone" /><span class="cut">{{ device.label }}</span>
      </p>
    }
  `,
})
export class MicrophoneNoticeComponent {
  /**
   * With null, phone and headset in turn, `skipWhile` drops null, `skip(1)` drops phone, and
   * headset gets through. `skipWhile` stops testing after its first match, so a later empty value
   * passes.
   */
  private readonly changes$ = inject(TelehealthStore)
    .select(TelehealthSelectors.selectedAudioDevice)
    .pipe(
      skipWhile((device) => !device),
      skip(1),
    );

  protected readonly selectedAudioInput = toSignal(clearAfter(this.changes$, selectedAudioInputDismissMs), {
    initialValue: null,
  });
  protected readonly microphone = micOutline;
}
