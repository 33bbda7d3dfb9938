/*
 * Shows the grid's general editing problem and its refused changes as messages, each change with a
 * button that discards it. The component keeps no list of its own: it reads the grid's editing
 * state, and a message goes when its change is forgotten there.
 */
import { Component, ElementRef, inject, input } from '@angular/core';
import type { CellChange } from './cell-changes';
import type { Grid } from './grid';
import { captionOf, columnId, textOf } from './grid-column';

/** Lists below the table what wasn't saved, and why. Not in the rows, which may be gone. */
@Component({
  selector: 'kpt-grid-problems',
  template: `
    @if (grid().editing.problem(); as problem) {
      <p class="kpt-grid-problem" role="alert">{{ problem }}</p>
    }
    @for (change of grid().editing.cells.refused(); track change) {
      <p class="kpt-grid-problem" role="alert">
        {{ wordsOf(change) }}
        <button type="button" class="kpt-link" (click)="discard(change, $event)">Discard</button>
      </p>
    }
  `,
})
export class GridProblemsComponent {
  readonly grid = input.required<Grid>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected wordsOf({ column: id, value, reason }: CellChange): string {
    const columns = this.grid().columns();
    // A change may outlast its column. A bare column with the id as its field then stands in for
    // it.
    const column = columns.find((one) => columnId(one) === id) ?? { dataField: id };
    const text = textOf(column, value);
    // Caption "Name", text "Ann" and reason "Too short" give: Name “Ann” was not saved: Too short.
    // An empty text drops the quotes too.
    return `${captionOf(column)}${text && ` “${text}”`} was not saved${reason ? `: ${reason}` : '.'}`;
  }

  /** Discards a refused value. The focus goes to the next message. */
  protected discard(change: CellChange, { currentTarget }: Event): void {
    const buttons = [...this.element.querySelectorAll('button')];
    const index = buttons.indexOf(currentTarget as HTMLButtonElement);
    const cell = this.element.parentElement?.querySelector<HTMLElement>('td[tabindex="0"]');
    // Moves the focus while the pressed button is still there, before its change is forgotten. For
    // a single message neither neighbour exists, so the table's focusable cell takes the focus.
    (buttons[index + 1] ?? buttons[index - 1] ?? cell)?.focus();
    this.grid().editing.cells.forget([change]);
  }
}
