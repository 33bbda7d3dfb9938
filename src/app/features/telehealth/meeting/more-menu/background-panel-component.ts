/*
 * Offers no effect, blur and the default pictures as backgrounds for the patient's camera. A
 * choice goes to the store, which also tells the panel what is in force. From there it may restart
 * the camera, and it is written to storage for anybody but a guest. While the video input is being
 * updated, choices are ignored.
 */
import { Component, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline, banOutline, personOutline } from 'ionicons/icons';
import { UserContextService } from '../../../../core/session/user-context-service';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { BackgroundEffect } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { defaultBackgrounds } from '../effects/background-images';

/**
 * `effect` is what goes to the store and the storage as it stands. Pictures have no `icon`.
 */
interface Choice {
  readonly name: string;
  readonly icon?: string;
  readonly effect: BackgroundEffect;
}

const choices: readonly Choice[] = [
  { name: 'None', icon: banOutline, effect: { effectType: 'None' } },
  { name: 'Blur', icon: personOutline, effect: { effectType: 'Blur' } },
  ...defaultBackgrounds.map((background) => ({
    name: background.name,
    effect: { effectType: 'Image', background } as const,
  })),
];

/** Lets the patient choose a background, which the next visit begins with, too. */
@Component({
  selector: 'kpt-background-panel',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonToolbar, TranslatePipe],
  templateUrl: './background-panel-component.html',
})
export class BackgroundPanelComponent {
  readonly back = output();

  private readonly store = inject(TelehealthStore);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);
  private readonly controller = inject(AudioVideoController);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);

  /**
   * Counts as not updating until the service's stream has emitted.
   */
  protected readonly isUpdating = toSignal(inject(MeetingMediaService).videoInputUpdating$, { initialValue: false });
  protected readonly choices = choices;
  protected readonly backIcon = arrowBackOutline;

  /**
   * Compares type and name, not objects, so an equal effect from elsewhere matches, too. None and
   * Blur have no background: both names are undefined and the type decides. Beach and Loft share
   * the type Image and differ by name.
   */
  protected isInForce({ effectType, background }: BackgroundEffect): boolean {
    const inForce = this.menu().backgroundEffect;
    return inForce.effectType === effectType && inForce.background?.name === background?.name;
  }

  protected toggleBackground(backgroundEffect: BackgroundEffect): void {
    // Has to come before the dispatch, which puts the new effect in force and would make every
    // choice look like a repeat. A repeated tap thus neither restarts the camera nor writes again.
    if (this.isUpdating() || this.isInForce(backgroundEffect)) return;
    this.store.dispatch(TelehealthActions.BACKGROUND_EFFECTS({ backgroundEffect }));
    // The patient's own picture restarts the camera for the new background, unless it is hidden.
    if (this.menu().camera && this.menu().hideSelf) void this.controller.startCamera();
    // A guest's choice stays in the store alone.
    if (!this.userContext.isGuest) this.storage.write(StorageHelper.BackgroundEffectKey, backgroundEffect);
  }
}
