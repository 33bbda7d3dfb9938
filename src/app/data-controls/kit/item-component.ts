import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, type TemplateRef } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { cleanHtml } from './clean-html';

/** One item of a list, a tree or a field: as the host's template draws it, else its text. */
@Component({
  selector: 'kpt-item',
  imports: [NgTemplateOutlet],
  template: `
    @if (template(); as own) {
      <ng-container [ngTemplateOutlet]="own" [ngTemplateOutletContext]="context()" />
    } @else if (html(); as marked) {
      <span [innerHTML]="marked"></span>
    } @else {
      {{ text() }}
    }
  `,
})
export class ItemComponent {
  readonly item = input<unknown>();
  readonly text = input('');
  readonly template = input<TemplateRef<unknown> | null>(null);

  /** The item's fields, and the item itself for `let-item`. */
  protected readonly context = computed(() => ({ ...(this.item() as object | null), $implicit: this.item() }));
  private readonly sanitizer = inject(DomSanitizer);
  protected readonly html = computed(() => {
    const [item, text] = [this.item() as Marked | null | undefined, this.text()];
    return item?._editorItemHasHtml ? this.sanitizer.bypassSecurityTrustHtml(cleanHtml(text)) : null;
  });
}

/** An item whose text is HTML. */
export interface Marked {
  _editorItemHasHtml?: boolean;
}
