/*
 * Stacks the sharer's tile, the board and the speaker's name. `ScreenShareViewService` finds the
 * tile's place by the id "share-screen-content" and removes its first child to put the screen's
 * video there, so the id and the tile's position inside it have to stay as they are.
 */
import { Component, effect, inject } from '@angular/core';
import { LaterDirective } from '../../../../shared/pages/later-directive';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { ActiveSpeakerComponent } from './active-speaker-component';
import { SingleViewComponent } from './single-view-component';

/** What somebody shares: their screen or a white board, and what is drawn on it. */
@Component({
  selector: 'kpt-sharing-mode',
  imports: [ActiveSpeakerComponent, LaterDirective, SingleViewComponent],
  template: `
    <div id="share-screen-content">
      @if (sharing().attendeeId; as attendeeId) {
        <kpt-single-view [attendeeId]="attendeeId" paddingTop />
      }
    </div>
    <ng-container [kptLater]="loadBoard" />
    <kpt-active-speaker />
  `,
})
export class SharingModeComponent {
  private readonly media = inject(MeetingMediaService);
  protected readonly sharing = inject(TelehealthStore).selectSignal(TelehealthSelectors.sharingAttribute);
  /**
   * The dynamic import keeps the board's code out of the bundle until this function is called.
   */
  protected readonly loadBoard = () =>
    import('../whiteboard/whiteboard-board-component').then((file) => file.WhiteboardBoardComponent);

  constructor() {
    effect(() => {
      const { isActive, attendeeId } = this.sharing();
      // Runs again when the sharing state changes, and leaves the former preference alone while
      // nobody shares.
      if (isActive) this.media.videoPreferenceManager?.showOnly(1, [attendeeId]);
    });
  }
}
