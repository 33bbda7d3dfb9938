/*
 * Shows a popup of actions beside its anchor and moves the focus through them with the arrow keys.
 * The buttons exist only while it is open, so the first one is focused on the popup's `toggle`
 * event.
 */
import { Component, ElementRef, inject, input, model } from '@angular/core';
import { focusField } from '../focus-field';
import { PopupDirective } from '../popup-directive';

export interface MenuItem {
  readonly text: string;
  readonly disabled?: boolean;
  readonly run: () => void;
}

/** A menu for a row, a column or the grid. */
@Component({
  selector: 'kpt-grid-menu',
  imports: [PopupDirective],
  host: { '(keydown.arrowDown)': 'step(1, $event)', '(keydown.arrowUp)': 'step(-1, $event)' },
  template: `
    <div class="kpt-options" [kptPopup]="anchor()" [(isOpen)]="isOpen" (toggle)="isOpen() && step(0)">
      @if (isOpen()) {
        @for (item of items(); track $index) {
          <button type="button" [disabled]="item.disabled ?? false" (click)="choose(item)">{{ item.text }}</button>
        }
      }
    </div>
  `,
})
export class GridMenuComponent {
  readonly anchor = input.required<HTMLElement>();
  readonly items = input.required<readonly MenuItem[]>();
  readonly isOpen = model(false);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected step(by: number, event?: Event): void {
    event?.preventDefault();
    const buttons = [...this.element.querySelectorAll<HTMLButtonElement>('button:enabled')];
    // Down from the last button wraps to the first, while up from the first stays there. With 0,
    // or when no button has the focus, the first is chosen.
    const index = Math.max(0, buttons.indexOf(document.activeElement as HTMLButtonElement) + by);
    buttons[index % buttons.length]?.focus();
  }

  protected choose({ run }: MenuItem): void {
    // Has to come before `run`, which may open something that remembers the focus.
    void focusField(this.anchor()); // so that a dialog opened by `run` gives the focus back to the button
    this.isOpen.set(false);
    run();
  }
}
