/*
 * Draws a footer with a secondary and a primary button, and a tappable text above them if there is
 * one. It keeps no state: texts, looks and whether a button can be tapped come in as inputs, and
 * each tap goes out as an event without a value. Button texts are keys that the template
 * translates, whereas `leftSideText` is shown as given, so the caller must translate it first.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackCircleOutline, arrowForwardCircleOutline } from 'ionicons/icons';

/**
 * Describes one button. Pass a new object for each change: inputs compare objects by identity, so
 * a changed field in the same object would go unnoticed.
 */
export interface BottomNavButtonOptions {
  /** A key of the dictionary. */
  readonly text: string;
  /** Values for the placeholders in the text. */
  readonly values?: Readonly<Record<string, string>>;
  /**
   * Has no default: an object given by the parent replaces the whole default and isn't merged with
   * it.
   */
  readonly enabled: boolean;
  /**
   * Bound to `[class]`, so it may hold several names with spaces between them.
   */
  readonly cssClass?: string;
  /** Shown only on the primary button. */
  readonly showIcon?: boolean;
}

@Component({
  selector: 'kpt-bottom-nav',
  imports: [IonButton, IonFooter, IonIcon, TranslatePipe],
  template: `
    <ion-footer>
      @if (leftSideText()) {
        <p [class.invisible]="!showLeftSideText()">
          <button type="button" (click)="leftSideTap.emit()">{{ leftSideText() }}</button>
        </p>
      }
      <ion-button
        fill="outline"
        [class]="secondaryButtonOptions().cssClass"
        [class.invisible]="!showCancelButton()"
        [disabled]="!secondaryButtonOptions().enabled"
        (click)="cancel.emit()"
      >
        <ion-icon slot="start" [icon]="icons.arrowBackCircleOutline" aria-hidden="true" />
        {{ secondaryButtonOptions().text | translate: secondaryButtonOptions().values }}
      </ion-button>
      <ion-button
        [class]="primaryButtonOptions().cssClass"
        [disabled]="!primaryButtonOptions().enabled"
        (click)="save.emit()"
      >
        {{ primaryButtonOptions().text | translate: primaryButtonOptions().values }}
        @if (primaryButtonOptions().showIcon) {
          <ion-icon slot="end" [icon]="icons.arrowForwardCircleOutline" aria-hidden="true" />
        }
      </ion-button>
    </ion-footer>
  `,
  styles: `
    /* As high as a finger needs, in the room of the text alone. The focus ring lies inside, clear of the buttons. */
    p > button {
      margin: calc(-1 * var(--space-m));
      padding: var(--space-m);
      border: 0;
      outline-offset: -6px;
      background: none;
      color: var(--ion-color-primary);
      font: inherit;
      text-decoration: underline;
    }
  `,
})
export class BottomNavComponent {
  /** Stands above the buttons, and can be tapped. */
  readonly leftSideText = input('');
  /** Off, the text keeps its place: the buttons don't move when it comes. */
  readonly showLeftSideText = input(true);
  /**
   * Off, the button stays in the template with the class `invisible`, unlike an empty
   * `leftSideText`, which removes its paragraph.
   */
  readonly showCancelButton = input(true);
  /**
   * Tapping this button emits `save` whatever its text says, so a page that relabels it still
   * listens to `save`.
   */
  readonly primaryButtonOptions = input<BottomNavButtonOptions>({ text: 'app.SAVE', enabled: true });
  /**
   * Likewise tied to `cancel`. Its back arrow is always drawn, as `showIcon` isn't read for it.
   */
  readonly secondaryButtonOptions = input<BottomNavButtonOptions>({ text: 'app.CANCEL', enabled: true });
  readonly leftSideTap = output();
  readonly save = output();
  // eslint-disable-next-line @angular-eslint/no-output-native -- nothing in a footer sends the browser's own "cancel"
  readonly cancel = output();
  protected readonly icons = { arrowBackCircleOutline, arrowForwardCircleOutline };
}
