/*
 * Offers up to two menu rows whose text, icon and effect follow from the menu state in the store.
 * A click only dispatches an action; the rows turn over when the store's menu state changes. The
 * parent can drop the layout row, while the row for the own picture stays.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { eyeOffOutline, eyeOutline, gridOutline, personOutline } from 'ionicons/icons';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthLayouts } from '../../visits/telehealth-constants';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

/**
 * Describes the layout to go to, not the one in use, so that text, icon and dispatched value come
 * from one object and can't disagree.
 */
const toGallery = { layout: TelehealthLayouts.Gallery, text: 'telehealth.GALLERY_VIEW', icon: gridOutline };
const toSpeaker = { layout: TelehealthLayouts.Speaker, text: 'telehealth.SPEAKER_VIEW', icon: personOutline };

/** Lets the patient choose a layout, and hide their own picture. */
@Component({
  selector: 'kpt-view-menu',
  imports: [IonIcon, IonItem, IonLabel, TranslatePipe],
  template: `
    @if (canSwitchMode()) {
      @let other = otherLayout();
      <ion-item button [detail]="false" lines="none" (click)="switchLayoutMode(other.layout)">
        <ion-label class="ion-text-end ion-text-uppercase">{{ other.text | translate }}</ion-label>
        <ion-icon aria-hidden="true" slot="end" [icon]="other.icon" />
      </ion-item>
    }
    @let isHidden = menu().hideSelf;
    <ion-item button [detail]="false" lines="none" (click)="toggleHideSelf(!isHidden)">
      <ion-label class="ion-text-end ion-text-uppercase">
        {{ (isHidden ? 'telehealth.UNHIDE_SELF_VIEW' : 'telehealth.HIDE_SELF_VIEW') | translate }}
      </ion-label>
      <ion-icon aria-hidden="true" slot="end" [icon]="isHidden ? shown : hidden" />
    </ion-item>
  `,
})
export class ViewMenuComponent {
  readonly canSwitchMode = input(true);

  private readonly store = inject(TelehealthStore);
  protected readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  /**
   * Whatever isn't Gallery leads to Gallery: in Speaker layout the row reads GALLERY_VIEW, and a
   * click sends Gallery.
   */
  protected readonly otherLayout = computed(() =>
    this.menu().layoutMode === TelehealthLayouts.Gallery ? toSpeaker : toGallery,
  );
  /**
   * The icon shows what a click brings, not the present state: the open eye stands beside
   * UNHIDE_SELF_VIEW.
   */
  protected readonly shown = eyeOutline;
  protected readonly hidden = eyeOffOutline;

  protected switchLayoutMode(layoutMode: TelehealthLayouts): void {
    this.store.dispatch(TelehealthActions.UPDATE_LAYOUT_MODE({ layoutMode }));
  }

  /**
   * Takes the wanted state rather than flipping one: with `hideSelf` false in the store, the
   * template passes true.
   */
  protected toggleHideSelf(hideSelf: boolean): void {
    this.store.dispatch(TelehealthActions.UPDATE_HIDE_SELF({ hideSelf }));
  }
}
