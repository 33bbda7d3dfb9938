/*
 * Combines the ids of the active speakers with the participants, both from the store, into one
 * name, and renders nothing when there is none.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

/** Names the speaker, whose picture may not be on the screen. */
@Component({
  selector: 'kpt-active-speaker',
  imports: [TranslatePipe],
  template: `
    @if (name(); as name) {
      <p class="pill name ion-text-uppercase">
        <span class="cut">{{ name }}</span> {{ 'telehealth.IS_SPEAKING' | translate }}
      </p>
    }
  `,
  styles: ':host { pointer-events: none; }', // people draw on the board below it
})
export class ActiveSpeakerComponent {
  private readonly store = inject(TelehealthStore);
  private readonly activeSpeaker = this.store.selectSignal(TelehealthSelectors.activeSpeaker);
  private readonly participants = this.store.selectSignal(TelehealthSelectors.participants);

  protected readonly name = computed(() => {
    const audible = this.participants().data.filter(({ isMuted, isLocal }) => !isMuted && !isLocal);
    // Keeps the order of the ids, with undefined for those who are muted, local or unknown. For
    // the ids 7 and 3 with 7 muted, the first entry is undefined, and the name of 3 is shown.
    const speakers = this.activeSpeaker().attendeeIds.map((id) => audible.find(({ attendeeId }) => attendeeId === id));
    return speakers.find((speaker) => speaker)?.name;
  });
}
