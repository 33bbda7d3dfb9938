/*
 * Wraps the kit's button with its type fixed to `default`: the inputs go down to it unchanged, and
 * its press comes back up as `onClick` with the same event. It keeps no state.
 */
import { Component, input, output } from '@angular/core';
import type { Attributes } from '../kit/attributes-directive';
import { ButtonComponent } from '../kit/button-component';
import type { KitEvent } from '../kit/kit-event';

@Component({
  selector: 'kpt-add-new-button',
  imports: [ButtonComponent],
  host: { style: 'pointer-events: auto' }, // can be pressed even inside a container with `pointer-events: none`
  template: `
    <kpt-button
      type="default"
      [text]="text()"
      [disabled]="disabled()"
      [hint]="hint()"
      [elementAttr]="elementAttr()"
      (pressed)="onClick.emit($event)"
    />
  `,
})
export class AddNewButtonComponent {
  /**
   * Not translated here: a page in another language has to pass its own text.
   */
  readonly text = input('+ New');
  readonly disabled = input(false);
  readonly hint = input('');
  readonly elementAttr = input<Attributes>({});
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- pages listen to this name
  readonly onClick = output<KitEvent>();
}
