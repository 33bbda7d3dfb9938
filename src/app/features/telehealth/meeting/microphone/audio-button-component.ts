/*
 * Opens a sheet with the list of microphones, and closes it again. One signal holds whether it is
 * open: the button sets it, and both ways of closing reset it, the list's own `dismiss` and the
 * sheet's `willDismiss` after a swipe down to breakpoint 0.
 */
import { Component, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModal } from '@ionic/angular/ion-modal';
import { TranslatePipe } from '@ngx-translate/core';
import { headsetOutline } from 'ionicons/icons';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { AudioSelectionComponent } from './audio-selection-component';

/** Opens the list of microphones. */
@Component({
  selector: 'kpt-audio-button',
  imports: [AudioSelectionComponent, InlineOverlay, IonIcon, IonModal, TranslatePipe],
  template: `
    <button type="button" class="control" [disabled]="disabled()" (click)="setAudioSelectionOpen(true)">
      <ion-icon aria-hidden="true" [icon]="headset" />{{ 'telehealth.AUDIO' | translate }}
    </button>
    <ion-modal
      class="visit"
      [attr.aria-label]="'telehealth.popups.SELECT_AUDIO_DEVICE' | translate"
      [isOpen]="isAudioSelectionOpen()"
      [breakpoints]="[0, 1]"
      [initialBreakpoint]="1"
      [handle]="false"
      (willDismiss)="setAudioSelectionOpen(false)"
    >
      <ng-template>
        <div class="ion-content-scroll-host"><kpt-audio-selection (dismiss)="setAudioSelectionOpen(false)" /></div>
      </ng-template>
    </ion-modal>
  `,
  // Ionic knows by this class that a swipe scrolls the content before it moves the sheet.
  styles: '.ion-content-scroll-host { overflow-y: auto; }',
})
export class AudioButtonComponent {
  /**
   * Blocks only the button: a sheet that is already open stays open.
   */
  readonly disabled = input(false);

  /**
   * The modal only reads this value. If a swipe didn't reset it, it would stay true, and the next
   * tap would set true again, change nothing and open no sheet.
   */
  protected readonly isAudioSelectionOpen = signal(false);
  protected readonly headset = headsetOutline;

  protected setAudioSelectionOpen(isOpen: boolean): void {
    this.isAudioSelectionOpen.set(isOpen);
  }
}
