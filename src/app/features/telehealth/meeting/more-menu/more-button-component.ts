/*
 * Shows the "More" button and the sheet it opens, whose content the parent supplies as a template.
 * One signal, `isOpen`, drives the sheet: the button sets it, and both the template's close
 * function and the sheet's own dismissal reset it. While the meeting reconnects, the button is
 * disabled.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, inject, input, signal, TemplateRef } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModal } from '@ionic/angular/ion-modal';
import { TranslatePipe } from '@ngx-translate/core';
import { ellipsisHorizontal } from 'ionicons/icons';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';

/** Opens a sheet with this element's template, which gets a function that closes it. */
@Component({
  selector: 'kpt-more-button',
  imports: [InlineOverlay, IonIcon, IonModal, NgTemplateOutlet, TranslatePipe],
  template: `
    @let name = 'telehealth.MORE_OPTIONS' | translate;
    <button
      type="button"
      class="control"
      [disabled]="isReconnecting()"
      [attr.aria-label]="hasNewMessage() ? name + ', ' + ('telehealth.NEW_MESSAGES' | translate) : name"
      (click)="isOpen.set(true)"
    >
      <ion-icon aria-hidden="true" [icon]="more" />{{ 'telehealth.MORE' | translate }}
      @if (hasNewMessage()) {
        <span class="dot chat-badge" aria-hidden="true"></span>
      }
    </button>
    <ion-modal
      class="visit"
      [attr.aria-label]="'telehealth.MORE' | translate"
      [isOpen]="isOpen()"
      [breakpoints]="[0, 1]"
      [initialBreakpoint]="1"
      [handle]="false"
      (willDismiss)="isOpen.set(false)"
    >
      <ng-template>
        <div class="ion-content-scroll-host">
          <ng-container [ngTemplateOutlet]="content()" [ngTemplateOutletContext]="{ $implicit: close }" />
        </div>
      </ng-template>
    </ion-modal>
  `,
  // Ionic knows by this class that a swipe scrolls the content before it moves the sheet.
  styles: '.ion-content-scroll-host { overflow-y: auto; }',
})
export class MoreButtonComponent {
  /**
   * Adds a dot to the button. The dot is hidden from screen readers, so the button's label names
   * the new messages as well.
   */
  readonly hasNewMessage = input(false);

  protected readonly isReconnecting = inject(MobileStatusMessagesService).isReconnecting;
  /**
   * Required: reading it throws if the parent puts no template inside the element.
   */
  protected readonly content = contentChild.required(TemplateRef);
  /**
   * The sheet's `willDismiss` has to reset this, too. After a swipe it would otherwise remain
   * true, and the next tap would change nothing and open nothing.
   */
  protected readonly isOpen = signal(false);
  protected readonly more = ellipsisHorizontal;

  /**
   * An arrow function, because the template receives it as a bare value and calls it without this
   * component as `this`.
   */
  protected readonly close = () => {
    this.isOpen.set(false);
  };
}
