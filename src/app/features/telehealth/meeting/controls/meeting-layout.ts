import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, distinctUntilChanged, map } from 'rxjs';
import { TelehealthLayouts } from '../../visits/telehealth-constants';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';

/** The layouts that patients can choose. The others follow from what happens in the meeting. */
const switchableLayouts: readonly TelehealthLayouts[] = [TelehealthLayouts.Gallery, TelehealthLayouts.Speaker];

/** Decides which layout the visit shows: the one that the patient chose, unless the meeting asks for another. */
@Injectable()
export class MeetingLayout {
  private readonly media = inject(MeetingMediaService);
  private readonly store = inject(TelehealthStore);
  private readonly chosen = this.store.selectSignal(TelehealthSelectors.layoutMode);
  private readonly sharing = this.store.selectSignal(TelehealthSelectors.sharingAttribute);
  private readonly spotlight = this.store.selectSignal(TelehealthSelectors.spotlight);
  private readonly shown = signal<TelehealthLayouts>(TelehealthLayouts.Preview);

  readonly layoutMode = this.shown.asReadonly();
  readonly isWaitingRoom = computed(() => this.shown() === TelehealthLayouts.WaitingRoom);
  readonly isInMeeting = computed(() => !this.isWaitingRoom() && this.shown() !== TelehealthLayouts.Preview);
  readonly canSwitch = computed(() => switchableLayouts.includes(this.shown()));

  constructor() {
    this.store
      .select(TelehealthSelectors.layoutMode)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.canSwitch()) this.showChosen();
      });
    this.store
      .select(TelehealthSelectors.spotlight)
      .pipe(
        debounceTime(200),
        // The provider's app repeats the spotlight whenever somebody joins: what is shared stays.
        distinctUntilChanged(
          (one, other) => one.isSpotlight === other.isSpotlight && one.attendeeId === other.attendeeId,
        ),
        map(({ isSpotlight }) => isSpotlight),
        takeUntilDestroyed(),
      )
      .subscribe((isSpotlight) => {
        this.onSpotlightChanged(isSpotlight);
      });
    this.store
      .select(TelehealthSelectors.sharingAttribute)
      .pipe(
        debounceTime(200),
        map(({ isActive }) => isActive),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((isActive) => {
        this.sharingContentChanged(isActive);
      });
  }

  show(layout: TelehealthLayouts): void {
    if (layout === this.shown()) return;
    this.shown.set(layout);
    // Receives all pictures again: the last layout may have asked for a few. The gallery asks for its own.
    if (layout !== TelehealthLayouts.Gallery)
      this.media.videoPreferenceManager?.showAllAttendees().ensureOptimalPreferences();
  }

  /** Shows what is shared or in the spotlight, else the layout that the patient chose. */
  showChosen(): void {
    if (this.sharing().isActive) this.show(TelehealthLayouts.Sharing);
    else if (this.spotlight().isSpotlight) this.show(TelehealthLayouts.Spotlight);
    else this.show(this.chosen());
  }

  private onSpotlightChanged(isSpotlight: boolean): void {
    if (this.shown() === TelehealthLayouts.Preview) return;
    if (isSpotlight) this.show(TelehealthLayouts.Spotlight);
    else if (this.shown() === TelehealthLayouts.Spotlight) this.showChosen();
  }

  private sharingContentChanged(isActive: boolean): void {
    if (!this.isInMeeting()) return;
    if (isActive) this.show(TelehealthLayouts.Sharing);
    else if (this.shown() === TelehealthLayouts.Sharing) this.showChosen();
  }
}
