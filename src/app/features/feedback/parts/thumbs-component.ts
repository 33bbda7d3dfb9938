/*
 * Shows the two thumbs and reports taps on them, but keeps no choice itself. The parent passes the
 * rating in and has to change it after an up or down, or no button looks pressed.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { thumbsDownOutline, thumbsUpOutline } from 'ionicons/icons';
import { FeedbackConstants } from '../feedback-constants';

/** Two buttons: "Great" and "Had issues". */
@Component({
  selector: 'kpt-thumbs',
  imports: [IonIcon, TranslatePipe],
  host: { class: 'choices' },
  template: `
    <button type="button" [attr.aria-pressed]="rating() === highest" [disabled]="disabled()" (click)="up.emit()">
      <ion-icon aria-hidden="true" [icon]="upIcon" />{{ 'feedback.GREAT' | translate }}
    </button>
    <button type="button" [attr.aria-pressed]="rating() === lowest" [disabled]="disabled()" (click)="down.emit()">
      <ion-icon aria-hidden="true" [icon]="downIcon" />{{ 'feedback.HAD_ISSUES' | translate }}
    </button>
  `,
  styles: `
    :host > button {
      background: var(--ground);
    }
    :host:has([aria-pressed='true']) > [aria-pressed='false'] {
      color: var(--ion-color-medium);
    }
  `,
})
export class ThumbsComponent {
  /**
   * With 5 the first button is pressed and the other one greyed, with 1 the reverse. With 0
   * neither is pressed, so neither is greyed.
   */
  readonly rating = input.required<number>();
  readonly disabled = input(false);
  readonly up = output();
  readonly down = output();

  protected readonly upIcon = thumbsUpOutline;
  protected readonly downIcon = thumbsDownOutline;
  /**
   * The template reaches only members of the class, so the two limits are repeated here.
   */
  protected readonly highest = FeedbackConstants.highestRating;
  protected readonly lowest = FeedbackConstants.lowestRating;
}
