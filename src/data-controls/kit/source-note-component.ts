/*
 * Shows at most one note about a data source. A failure comes first, then loading, and only then
 * the empty list, so that a list isn't called empty before its loading has ended.
 */
import { Component, input } from '@angular/core';
import { ButtonComponent } from './button-component';
import type { DataSource } from './data-source';

/** Says why a list is empty or couldn't be loaded, and offers another try. */
@Component({
  selector: 'kpt-source-note',
  imports: [ButtonComponent],
  template: `
    @if (source().failure()) {
      <p class="note" role="alert">
        The list didn't load. <kpt-button text="Try again" stylingMode="text" (pressed)="source().reload()" />
      </p>
    } @else if (source().isLoading()) {
      <p class="note" role="status">Loading data...</p>
    } @else if (source().items().length === 0 && emptyText()) {
      <p class="note" role="status">{{ emptyText() }}</p>
    }
  `,
})
export class SourceNoteComponent {
  readonly source = input.required<DataSource>();
  /**
   * If left out, an empty list gets no note.
   */
  readonly emptyText = input('');
}
