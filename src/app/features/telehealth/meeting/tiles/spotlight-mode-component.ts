/*
 * Shows the tile of the person in the spotlight, with the speaker's name and a toast that is open
 * from the start. Whether that person is the patient decides both the tile and the words of the
 * toast. Both come from the store, so the view follows when the spotlight moves on.
 */
import { Component, computed, inject } from '@angular/core';
import { IonToast } from '@ionic/angular/ion-toast';
import { TranslatePipe } from '@ngx-translate/core';
import { sunnyOutline } from 'ionicons/icons';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { ActiveSpeakerComponent } from './active-speaker-component';
import { selfPreview } from './arrange-pages';
import { SingleViewComponent } from './single-view-component';

/** One person, whom the provider shows to everybody. */
@Component({
  selector: 'kpt-spotlight-mode',
  imports: [ActiveSpeakerComponent, InlineOverlay, IonToast, SingleViewComponent, TranslatePipe],
  template: `
    <kpt-single-view [attendeeId]="shownId()" text-position="bottom-left" paddingTop />
    <kpt-active-speaker />
    <ion-toast
      class="telehealth toast-msg top"
      position="top"
      positionAnchor="visit-bar"
      [icon]="icon"
      [isOpen]="true"
      [message]="
        (isMine() ? 'telehealth.popups.HEADS_UP_SPOTLIGHT' : 'telehealth.popups.HEADS_UP_OTHERS_SPOTLIGHT') | translate
      "
    />
  `,
})
export class SpotlightModeComponent {
  private readonly store = inject(TelehealthStore);
  private readonly spotlight = this.store.selectSignal(TelehealthSelectors.spotlight);

  protected readonly isMine = this.store.selectSignal(TelehealthSelectors.isSpotlightMine);
  /**
   * The patient's own picture comes from the camera, so their tile needs "self-preview". With
   * their attendee id `SingleViewComponent` would look for a video tile of the meeting instead.
   */
  protected readonly shownId = computed(() => (this.isMine() ? selfPreview : this.spotlight().attendeeId));
  protected readonly icon = sunnyOutline;
}
