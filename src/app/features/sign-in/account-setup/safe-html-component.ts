import { Component, input } from '@angular/core';
import { SafeHtmlPipe } from './safe-html-pipe';

/** A text of the dictionary that holds markup. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- reads as what it is
  selector: 'safe-html',
  imports: [SafeHtmlPipe],
  template: `<span [innerHTML]="html() ?? '' | safeHtml"></span>`,
})
export class SafeHtmlComponent {
  readonly html = input<string>();
}
