import { afterNextRender, Component, computed, DestroyRef, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';
import { PreferencesKeyEnum } from '../../visits/telehealth-constants';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import type { Size } from './scene';
import { WhiteboardService } from './whiteboard-service';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';
import { WhiteboardToolbarComponent } from './whiteboard-toolbar-component';

/** The board over what is shared, open while this component is shown. Each board begins empty. */
@Component({
  selector: 'kpt-whiteboard-board',
  imports: [WhiteboardToolbarComponent],
  template: `
    <div id="stage-parent" [class.annotate]="sharing().isActiveShareScreen">
      <div id="wb-container" [class.drawing]="canDraw()"></div>
    </div>
    @if (canDraw()) {
      <kpt-telehealth-whiteboard />
    }
  `,
})
export class WhiteboardBoardComponent {
  private readonly board = inject(WhiteboardService);
  private readonly data = inject(WhiteboardTelehealthService);
  private readonly store = inject(TelehealthStore);
  private readonly preferences = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  private readonly pictureSize = signal<Size>({ width: 0, height: 0 });

  protected readonly sharing = this.store.selectSignal(TelehealthSelectors.sharingAttribute);
  protected readonly canDraw = computed(() => this.preferences()[PreferencesKeyEnum.DrawOnWhiteboard]);
  /** The size in which drawings are measured. The person who shares sends it; until then it is the video's. */
  private readonly size = computed<Size>(() => {
    const { width, height } = this.sharing();
    return width && height ? { width, height } : this.pictureSize();
  });

  constructor() {
    this.followPicture();
    effect(() => {
      if (this.sharing().isActiveShareScreen) this.board.isActiveShareScreen = true;
    });
    effect(() => {
      this.board.resize(this.size());
    });
    afterNextRender(() => {
      const { width, height } = this.size();
      this.board.initialize('wb-container', width, height, false, false);
      this.data.activate();
    });
    inject(DestroyRef).onDestroy(() => {
      this.board.onDestroy(true);
      this.data.deactivate();
    });
  }

  private followPicture(): void {
    const place = document.getElementById('share-screen-content');
    if (!place) return;
    const measure = () => {
      const { videoWidth = 0, videoHeight = 0 } = place.querySelector('video') ?? {};
      this.pictureSize.set({ width: videoWidth, height: videoHeight });
    };
    measure();
    // A video's "resize" doesn't bubble.
    fromEvent(place, 'resize', { capture: true }).pipe(takeUntilDestroyed()).subscribe(measure);
  }
}
