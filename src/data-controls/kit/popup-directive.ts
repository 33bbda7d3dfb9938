/*
 * Shows its host element beside an anchor for as long as `isOpen` is true. An effect calls open(),
 * which sizes and places the popup, listens for what should close it, and returns a function that
 * undoes all this. The listeners only set `isOpen` to false; the effect's cleanup then does the
 * closing.
 */
import { afterRenderEffect, Directive, ElementRef, inject, input, model } from '@angular/core';
import {
  autoUpdate,
  computePosition,
  flip,
  offset,
  type Placement,
  type ReferenceElement,
  shift,
  size,
} from '@floating-ui/dom';
import { fields, focusField } from './focus-field';
import { toCssSize } from './to-css-size';

type Size = string | number;

export interface DropDownOptions {
  readonly width?: Size;
  readonly minWidth?: Size;
  readonly maxWidth?: Size;
  readonly height?: Size;
  readonly maxHeight?: Size;
  /** Default true. With false only another field closes the popup, or its own button. */
  readonly hideOnOutsideClick?: boolean;
}

/** False before iOS 17 and Chromium 114. There a popup lies over the page by its styles alone. */
const hasPopovers = 'showPopover' in HTMLElement.prototype;

/** Shows an element as a popup beside its field, so that no dialog or scrolled table cuts it off. */
@Directive({ selector: '[kptPopup]', host: { popover: 'manual', class: 'kpt-popup' } })
export class PopupDirective {
  readonly anchor = input.required<ReferenceElement>({ alias: 'kptPopup' });
  readonly isOpen = model(false);
  readonly options = input<DropDownOptions>();
  readonly placement = input<Placement>('bottom-start');

  private readonly popup = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // Runs after rendering, when the popup's content can be measured. A new anchor, placement or
    // set of options while the popup is open runs the cleanup and opens it again.
    afterRenderEffect((onCleanup) => {
      if (!this.isOpen()) return;
      onCleanup(this.open(this.anchor(), this.options() ?? {}, this.placement()));
    });
  }

  private open(anchor: ReferenceElement, options: DropDownOptions, placement: Placement): () => void {
    const { popup } = this;
    Object.assign(popup.style, {
      width: toCssSize(options.width),
      minWidth: toCssSize(options.minWidth ?? anchor.getBoundingClientRect().width),
      maxWidth: toCssSize(options.maxWidth),
      height: toCssSize(options.height),
    });
    popup.classList.add('open');
    if (hasPopovers) popup.showPopover();
    else setTimeout(() => popup.dispatchEvent(new Event('toggle'))); // as popovers do
    const middleware = [
      offset(4),
      flip({ padding: 8 }),
      shift({ padding: 8 }),
      size({
        padding: 8,
        apply: ({ availableHeight }) => {
          // Keeps at least 120 pixels even where there is less room. With a `maxHeight` of 360,
          // 300 free pixels give min(360px, 300px), and 80 give min(360px, 120px).
          const limit = `${String(Math.max(availableHeight, 120))}px`;
          popup.style.maxHeight = options.maxHeight ? `min(${toCssSize(options.maxHeight)}, ${limit})` : limit;
        },
      }),
    ];
    // Places the popup at once, and again whenever scrolling or resizing moves the anchor, until
    // `stopPlacing` is called.
    const stopPlacing = autoUpdate(anchor, popup, () => {
      void computePosition(anchor, popup, { strategy: 'fixed', placement, middleware }).then(({ x, y }) => {
        Object.assign(popup.style, { left: toCssSize(x), top: toCssSize(y) });
      });
    });
    // One abort removes all the listeners below. They capture, so they hear an event before a
    // handler deeper in the page can stop it.
    const listening = new AbortController();
    const listen = { signal: listening.signal, capture: true };
    // The anchor counts as inside, so a press on it is left to its own click handler.
    const isOutside = (event: Event) => ![anchor, popup].some((part) => event.composedPath().includes(part as Element));
    const stays = options.hideOnOutsideClick === false;
    document.addEventListener(
      'pointerdown',
      (event) => {
        if (isOutside(event) && !stays) this.isOpen.set(false);
      },
      listen,
    );
    document.addEventListener(
      'mousedown',
      (event) => {
        const isField = (event.target as Element).closest(fields);
        if (isOutside(event) && stays && !isField) event.preventDefault(); // keeps the focus in the field
      },
      listen,
    );
    document.addEventListener(
      'keydown',
      (event) => {
        if (event.key !== 'Escape') return;
        event.preventDefault(); // keeps a dialog around the popup open
        event.stopPropagation();
        this.isOpen.set(false);
      },
      listen,
    );
    // Tells the cleanup whether the focus was in the popup and would be lost with it. A move
    // within the popup sets this to false and at once to true again.
    let hasFocus = false;
    popup.addEventListener('focusin', () => (hasFocus = true), listen);
    popup.addEventListener(
      'focusout',
      ({ relatedTarget }) => {
        if (relatedTarget) hasFocus = false; // no `relatedTarget`: the focused element was just removed from the popup
      },
      listen,
    );
    return () => {
      stopPlacing();
      listening.abort();
      // If the focus had already gone to another field, it stays there.
      if (anchor instanceof HTMLElement && hasFocus) void focusField(anchor);
      popup.classList.remove('open');
      if (hasPopovers && popup.matches(':popover-open')) popup.hidePopover();
    };
  }
}
