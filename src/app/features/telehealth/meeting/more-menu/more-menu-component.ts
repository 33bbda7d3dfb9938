import { Component, inject, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { ContentParticipantsComponent } from '../participants/content-participants-component';
import { BackgroundPanelComponent } from './background-panel-component';
import { MoreMenu, type MoreMenuItem } from './more-menu';

/** What the sheet behind "More" holds: the items, or what one of them has opened. */
@Component({
  selector: 'kpt-more-menu',
  imports: [BackgroundPanelComponent, ContentParticipantsComponent, IonIcon, IonItem, IonLabel, TranslatePipe],
  template: `
    @switch (menu.moreMenuActiveItem()) {
      @case ('participants') {
        <kpt-content-participants (back)="menu.resetMoreMenu()" />
      }
      @case ('background-effects') {
        <kpt-background-panel (back)="menu.resetMoreMenu()" />
      }
      @default {
        @for (item of menu.moreMenuItems(); track item.label) {
          <ion-item
            button
            [detail]="false"
            lines="none"
            [class]="item.cssClass"
            [disabled]="item.disabled"
            (click)="choose(item)"
          >
            <ion-icon aria-hidden="true" slot="start" [icon]="item.icon" />
            <ion-label>{{ item.label | translate }}</ion-label>
            @if (item.hasNews) {
              <span slot="end" class="dot" role="img" [attr.aria-label]="'telehealth.NEW_MESSAGES' | translate"></span>
            }
          </ion-item>
        }
      }
    }
  `,
})
export class MoreMenuComponent {
  /** Emits when the chosen item has opened outside the sheet, which can close. */
  readonly done = output();

  /**
   * Comes from an injector further up, so an open panel is remembered there, beyond the life of
   * this component, until it is reset.
   */
  protected readonly menu = inject(MoreMenu);

  /**
   * Handlers set the active item synchronously, so it can be read right after the call.
   * 'participants' is set by its handler and the sheet stays; the chat's handler leaves null, and
   * `done` is emitted.
   */
  protected choose({ handler }: MoreMenuItem): void {
    handler();
    if (!this.menu.moreMenuActiveItem()) this.done.emit();
  }
}
