import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, type TemplateRef } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { cleanHtml } from './clean-html';

/** One item of a list, tree or field: drawn by the host's template, or as plain text. */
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

  /** What the host's template can use: the item's fields by name, and the item itself by `let-item`. */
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
