/*
 * Shows an icon with optional text in a kit button, and places the projected content in a popup
 * tied to that button. The press handler and the popup share the `isOpen` signal, bound both ways,
 * so that a popup that closes by itself also corrects `aria-expanded` and the next press opens it
 * again.
 */
import { Component, input, output, signal } from '@angular/core';
import { ButtonComponent } from '../kit/button-component';
import type { KitEvent } from '../kit/kit-event';
import { KitIconComponent } from '../kit/kit-icon-component';
import { type DropDownOptions, PopupDirective } from '../kit/popup-directive';

/** With `dropDownOptions` a press opens the element's own content beside it. */
@Component({
  selector: 'kpt-icon-button',
  imports: [ButtonComponent, KitIconComponent, PopupDirective],
  template: `
    <kpt-button
      #button
      stylingMode="text"
      [classList]="
        'tarnel-icon-button ' +
        (dropDownOptions() ? '' : 'normal-button ') +
        (flagButton() && !dropDownOptions() ? 'flag-button ' : '') +
        (customClass() ?? '')
      "
      [hint]="hint() ?? ''"
      [disabled]="disabled()"
      [elementAttr]="{
        'aria-label': text() || hint() || null,
        'aria-expanded': dropDownOptions() ? isOpen() : null,
      }"
      (pressed)="handleClickEvent($event)"
    >
      <kpt-kit-icon [icon]="icon()" />
      {{ text() }}
    </kpt-button>
    <div [kptPopup]="button.element" [options]="dropDownOptions()" [(isOpen)]="isOpen"><ng-content /></div>
  `,
})
export class IconButtonComponent {
  readonly icon = input<string>();
  /**
   * A screen reader is given the text, or else the hint: an icon alone with the hint "Delete" is
   * read as "Delete".
   */
  readonly text = input<string>();
  readonly hint = input<string>();
  readonly disabled = input(false);
  readonly customClass = input<string>();
  /**
   * Has no effect together with `dropDownOptions`.
   */
  readonly flagButton = input(false);
  readonly dropDownOptions = input<DropDownOptions>();
  readonly clickEvent = output<KitEvent>();

  protected readonly isOpen = signal(false);

  protected handleClickEvent(event: KitEvent): void {
    if (this.dropDownOptions()) this.isOpen.update((isOpen) => !isOpen);
    // Emitted with or without a popup, and after `isOpen` has changed.
    this.clickEvent.emit(event);
  }
}
