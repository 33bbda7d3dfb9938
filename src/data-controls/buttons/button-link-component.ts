/*
 * Shows a kit button and, when it is pressed, passes address and target to WindowService. Both are
 * read at that moment, so a change made before the press counts.
 */
import { Component, inject, input } from '@angular/core';
import { WindowService } from '../../app/core/window/window-service';
import { ButtonComponent, type ButtonStyle, type ButtonType } from '../kit/button-component';

/** Opens a page of the practice's own site. */
@Component({
  selector: 'kpt-button-link',
  imports: [ButtonComponent],
  template: `<kpt-button [text]="text()" [type]="type()" [stylingMode]="stylingMode()" (pressed)="open()" />`,
})
export class ButtonLinkComponent {
  readonly text = input('');
  readonly url = input('');
  /**
   * For a browser, `_blank` means a new tab or window.
   */
  readonly target = input('_blank');
  readonly stylingMode = input<ButtonStyle>('outlined');
  readonly type = input<ButtonType>('default');

  private readonly window = inject(WindowService);

  protected open(): void {
    this.window.open(this.url(), this.target());
  }
}
