import { inject, Injectable } from '@angular/core';
import { AudioVideoController } from '../features/telehealth/meeting/devices/audio-video-controller';
import { TelehealthActions } from '../features/telehealth/visits/telehealth-actions';
import { TelehealthStore } from '../features/telehealth/visits/telehealth-store';

/**
 * Shows a shared screen in an element of its own, in place of the sharing view's tile. The meeting library binds a
 * video to one element only, so the tile would lose its picture.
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
