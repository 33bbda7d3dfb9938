/*
 * Shows the visit as pages that scroll sideways, with a row of dots once there are two or more.
 * People and the patient's wish to be hidden flow into `pages`, which rearranges its own former
 * value instead of starting anew, so that tiles keep their places. Scrolling sets `activeIndex`,
 * `shownIndex` limits it to the pages that exist, and an effect asks the meeting for the videos of
 * that page.
 */
import { Component, computed, effect, type ElementRef, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { arrangePages, type GalleryPages, maxItemPerPage } from './arrange-pages';
import { settled } from './settled';
import { SingleViewComponent } from './single-view-component';

/** Everybody in the visit, six to a page. Only the pictures of the page on the screen are received. */
@Component({
  selector: 'kpt-gallery-mode',
  imports: [SingleViewComponent, TranslatePipe],
  template: `
    <div
      #scroller
      class="gallery"
      tabindex="0"
      role="group"
      [attr.aria-label]="'telehealth.PEOPLE' | translate"
      (scroll)="followScroll()"
    >
      @for (page of pages(); track $index) {
        <div>
          @for (attendeeId of page; track attendeeId) {
            <kpt-single-view
              rounded
              smallText
              [attendeeId]="attendeeId"
              [highlighted]="attendeeId === speakingAttendeeId()"
            />
          }
        </div>
      }
    </div>
    @let count = pages().length;
    @if (count > 1) {
      <div
        class="dots"
        role="img"
        [attr.aria-label]="'telehealth.PAGE_OF' | translate: { page: shownIndex() + 1, count }"
      >
        @for (page of pages(); track $index) {
          <span [class.on]="$index === shownIndex()"></span>
        }
      </div>
    }
  `,
})
export class GalleryModeComponent {
  private readonly media = inject(MeetingMediaService);
  private readonly hideSelf = inject(TelehealthStore).selectSignal(TelehealthSelectors.hideSelf);
  private readonly participants = settled(TelehealthSelectors.participants);
  private readonly activeSpeaker = settled(TelehealthSelectors.activeSpeaker);
  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  private readonly activeIndex = signal(0);

  /**
   * A `linkedSignal` hands its last value to the computation, which a `computed` would not do.
   * Without it a person who leaves would shift everybody behind them. The first run has no
   * previous value and starts from no pages.
   */
  protected readonly pages = linkedSignal({
    source: () => ({ people: this.participants().data, hideSelf: this.hideSelf() }),
    computation: ({ people, hideSelf }, previous?: { readonly value: GalleryPages }) =>
      arrangePages(previous?.value ?? [], people, hideSelf),
  });
  /** The last page if the shown one is gone. */
  protected readonly shownIndex = computed(() => Math.max(0, Math.min(this.activeIndex(), this.pages().length - 1)));
  /**
   * Only the first active speaker counts. If that one is muted or no longer in the list, the
   * result is undefined and no tile is highlighted.
   */
  protected readonly speakingAttendeeId = computed(() => {
    const [speaker] = this.activeSpeaker().attendeeIds;
    return this.participants().data.find(({ attendeeId, isMuted }) => attendeeId === speaker && !isMuted)?.attendeeId;
  });

  constructor() {
    effect(() => {
      // Without pages `shownIndex` is 0 and `shown` is undefined, so nothing is requested.
      const shown = this.pages()[this.shownIndex()];
      if (shown) this.media.videoPreferenceManager?.showOnly(maxItemPerPage, shown);
    });
  }

  /** A page is the shown one once more than half of it is on the screen. */
  protected followScroll(): void {
    const { scrollLeft, clientWidth } = this.scroller().nativeElement;
    // With a width of 400, a scroll position of 190 gives 0 and one of 210 gives 1.
    this.activeIndex.set(Math.round(scrollLeft / clientWidth));
  }
}
