import { Component, effect, ElementRef, input, viewChild } from '@angular/core';
import purifier from 'dompurify';
import { followForeignLink } from '../../../base/native/foreign-link';

/** Styles of the message: the app's own don't reach into a shadow root. */
const style = `
  :host { display: block; white-space: pre-line; overflow-wrap: break-word }
  a { color: var(--ion-color-primary) }
  img { max-width: 100%; height: auto }
  style + div > :first-child { margin-top: 0 }
  style + div > :last-child { margin-bottom: 0 }
`;

const forbidden = {
  // These can open something over the whole app, for example a false sign-in.
  FORBID_ATTR: ['popover', 'popovertarget', 'popovertargetaction', 'command', 'commandfor', 'autoplay'],
  FORBID_TAGS: [
    'select', // its list can be styled to cover the whole screen
    'input', // the browser fills in the saved password, which styles can tell the sender by the pictures they load
    'textarea',
  ],
};

/** HTML that others wrote. Its styles end at this element, its links open outside the app, and its forms do nothing. */
@Component({
  selector: 'kpt-foreign-html',
  template: '<div #page></div>',
  styles: `
    /* Keeps the HTML inside its box. */
    :host {
      display: block;
      contain: content;
      overflow-x: auto;
    }
  `,
})
export class ForeignHtmlComponent {
  readonly content = input.required<string>();

  private readonly page = viewChild.required<ElementRef<HTMLElement>>('page');

  constructor() {
    effect(() => {
      const root = this.page().nativeElement.shadowRoot ?? this.open(this.page().nativeElement);
      const message = document.createElement('div');
      message.append(purifier.sanitize(this.content(), { ...forbidden, RETURN_DOM_FRAGMENT: true }) ?? '');
      keepOnlyTypedLineBreaks(message);
      const ours = document.createElement('style');
      ours.textContent = style;
      root.replaceChildren(ours, message);
    });
  }

  private open(page: HTMLElement): ShadowRoot {
    const root = page.attachShadow({ mode: 'open' });
    root.addEventListener('submit', (event) => {
      event.preventDefault();
    });
    root.addEventListener('click', followForeignLink);
    return root;
  }
}

/** Replaces line breaks between elements, which only format the HTML's source. */
function keepOnlyTypedLineBreaks(message: HTMLElement): void {
  const texts = document.createTreeWalker(message, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (!text.data.trim()) text.data = ' ';
  }
}
