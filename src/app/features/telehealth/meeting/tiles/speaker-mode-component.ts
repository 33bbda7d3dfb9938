import { Component, computed, effect, inject } from '@angular/core';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { settled } from './settled';
import { SingleViewComponent } from './single-view-component';

/** Shows the person who speaks, or the provider while nobody does. */
@Component({
  selector: 'kpt-speaker-mode',
  imports: [SingleViewComponent],
  template: `<kpt-single-view [attendeeId]="shownId()" text-position="bottom-left" paddingTop />`,
})
export class SpeakerModeComponent {
  private readonly media = inject(MeetingMediaService);
  private readonly mySessionData = inject(TelehealthStore).selectSignal(TelehealthSelectors.mySessionData);
  private readonly activeSpeaker = settled(TelehealthSelectors.activeSpeaker);
  private readonly participants = settled(TelehealthSelectors.participants);

  protected readonly shownId = computed(() => this.findShownId());

  constructor() {
    effect(() => {
      // Not `shownId`, which changes only with the person: this has to run more often, since others call `showOnly`,
      // too.
      this.media.videoPreferenceManager?.showOnly(2, [this.findShownId()]);
    });
  }

  private findShownId(): string {
    const speaker = this.activeSpeaker().attendeeIds.find((id) => id !== this.mySessionData().attendeeId);
    const provider = this.participants().data.find(({ type }) => type === 'Provider');
    return speaker ?? provider?.attendeeId ?? '';
  }
}
