import { inject, Injectable } from '@angular/core';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';

/**
 * Puts a shared screen's video where the sharing view has its tile, without that tile.
 * A video tile of the meeting has one element only: binding it here takes the picture out of the view.
 */
@Injectable({ providedIn: 'root' })
export class ScreenShareViewService {
  private readonly controller = inject(AudioVideoController);
  private readonly store = inject(TelehealthStore);

  startShareScreen(tileId: number): void {
    const video = document.createElement('video');
    const place = this.emptyPlace();
    place?.append(video);
    if (place) this.controller.audioVideo?.bindVideoElement(tileId, video);
  }

  stopShareScreen(): void {
    this.emptyPlace();
    this.store.dispatch(TelehealthActions.STOP_SHARING());
  }

  private emptyPlace(): HTMLElement | null {
    const place = document.getElementById('share-screen-content');
    place?.firstElementChild?.remove();
    return place;
  }
}
