/*
 * Draws one data row and turns clicks, keys and lost focus in its cells into selecting, editing
 * and saving. The cells are computed from the row, the columns and the changes that the grid holds
 * for the row's key. Handlers get such a cell with the event and pass the work to the grid, whose
 * editing state decides what a key or a lost focus means. The row itself keeps no editing state.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ApplicationRef, Component, computed, inject, input, type TemplateRef } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDownOutline, chevronForwardOutline, reorderTwoOutline } from 'ionicons/icons';
import { pressEnded } from '../../../app/base/helpers/press-ended';
import { isRoom } from './columns-in-view';
import type { Grid, GridRow } from './grid';
import type { GridCell } from './grid-cell';
import { alignmentOf, columnId, type GridColumn, textOf, valueOf } from './grid-column';
import { GridFieldComponent } from './grid-field-component';
import { RowCommandsComponent } from './row-commands-component';
import { typeAhead } from './type-ahead';

@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- a table takes no other element around its cells
  selector: 'tr[kptGridRow]',
  imports: [GridFieldComponent, IonIcon, NgTemplateOutlet, RowCommandsComponent],
  templateUrl: './grid-row-component.html',
  host: { '[attr.aria-selected]': 'isSelected()', '[class.editing]': 'grid().editing.isRowEdited(key())' },
})
export class GridRowComponent {
  readonly grid = input.required<Grid>();
  readonly row = input.required<GridRow>();
  readonly rowIndex = input.required<number>();
  readonly columns = input.required<readonly GridColumn[]>();

  protected readonly key = computed(() => this.grid().keyOf(this.row().original));
  protected readonly isSelected = computed(() => this.grid().isSelected(this.row()));
  protected readonly isOpen = computed(() => this.grid().details.isOpen(this.key()));
  protected readonly cells = computed(() => {
    const [component, { original: data }, key, rowIndex] = [this.grid(), this.row(), this.key(), this.rowIndex()];
    const changes = component.editing.cells.of(key);
    return this.columns().map((column): GridCell => {
      const change = changes.find((one) => one.column === columnId(column));
      // Tests for the change and not for its value, so that a cell that was emptied shows as empty
      // instead of falling back to the stored value.
      const value = change ? change.value : valueOf(column, data);
      return { component, column, key, data, value, text: textOf(column, value), rowIndex, change };
    });
  });
  protected readonly alignmentOf = alignmentOf;
  protected readonly columnId = columnId;
  protected readonly isRoom = isRoom;
  protected readonly icons = { chevronDownOutline, chevronForwardOutline, reorderTwoOutline };
  private readonly app = inject(ApplicationRef);

  /**
   * In an edited row the column's editing template comes first, then its usual one. The result is
   * null if the host has no template of that name.
   */
  protected templateOf({ column }: GridCell): TemplateRef<unknown> | null {
    const name = this.grid().editing.isRowEdited(this.key())
      ? (column.editCellTemplate ?? column.cellTemplate)
      : column.cellTemplate;
    return this.grid().settings().templates[name ?? ''] ?? null;
  }

  protected click(cell: GridCell, event: MouseEvent): void {
    if ((event.target as HTMLElement).closest('[popover]')) return; // a click in the row's menu
    const { component: grid, key, data, column, value, text, rowIndex } = cell;
    const record = { key, data, column, value, text, rowIndex, cellElement: event.currentTarget, event };
    // The host hears of the cell and then of the row before anything is selected, also for clicks
    // in a field or on a button, which end below.
    grid.tell('cellClick', record);
    grid.tell('rowClick', { key, data, rowIndex, rowType: 'data', event });
    if (this.isField(event)) return;
    const chosen = { isAdded: event.ctrlKey || event.metaKey, isRange: event.shiftKey };
    grid.select(this.row(), chosen);
    // With Ctrl, Cmd or Shift a click only changes the selection.
    if (!chosen.isAdded && !chosen.isRange) this.edit(cell);
  }

  /** Handles keys in a cell: Enter opens it, as a click does. In a field Enter saves and Escape discards. */
  protected press(cell: GridCell, event: KeyboardEvent): void {
    const [target, own] = [event.target as HTMLElement, event.currentTarget as HTMLElement];
    if (target !== own) {
      // Buttons are left out, so that Enter on one of them presses it and doesn't save the field.
      const isTyped = target.matches('kpt-grid-field :not(button)');
      if (isTyped && ['Enter', 'Escape'].includes(event.key)) void this.leaveField(event.key, own);
    } else if (this.grid().editing.isEdited(cell.key, cell.column)) {
      // in an edited row, named keys such as arrows lead on to the next cell
      const isPassing = this.grid().editing.isRowEdited(cell.key) && event.key.length > 1;
      // "ArrowDown" is longer than one character and passes in an edited row, while "a" goes to
      // the field. When a single cell is edited, named keys go there too.
      if (!isPassing) void typeAhead(event, this.app);
    } else if (event.key === 'Enter') {
      this.edit(cell);
    } else if (event.key === ' ') {
      // Otherwise the browser would scroll the page on a space.
      event.preventDefault();
      this.grid().select(this.row(), { isAdded: true, isRange: event.shiftKey });
    }
  }

  private async leaveField(key: string, cell: HTMLElement): Promise<void> {
    const { editing } = this.grid();
    if (key === 'Escape') editing.cancel();
    else await editing.save();
    // Saving may leave the row in editing. The cell takes the focus only once nothing is edited
    // any more.
    if (!editing.row()) cell.focus();
  }

  /** Saves a single cell when the focus goes elsewhere in the page, but not when the whole window loses it. */
  protected async leave({ currentTarget, relatedTarget }: FocusEvent): Promise<void> {
    const [{ editing }, cell] = [this.grid(), currentTarget as HTMLElement];
    // Remembers this very edit, to be compared after the wait. Without a column a whole row is
    // being edited, or nothing, and losing the focus saves neither.
    const left = editing.row();
    if (!left?.column || cell.contains(relatedTarget as Node | null)) return;
    await pressEnded();
    // During the wait the edit may have ended or given way to another, or the focus may have come
    // back. When the window loses the focus, the active element stays in the cell, so nothing is
    // saved then either.
    if (editing.row() === left && !cell.contains(document.activeElement)) await editing.leave();
  }

  private edit({ column, key, data }: GridCell): void {
    const { mode, allowUpdating } = this.grid().settings().editing;
    const isOpen = this.grid().editing.isEdited(key, column);
    // A missing `allowEditing` counts as allowed. A cell that is already open isn't started again.
    if (allowUpdating && mode === 'cell' && column.dataField && column.allowEditing !== false && !isOpen) {
      void this.grid().editing.start(key, data, column);
    }
  }

  private isField({ target, currentTarget }: Event): boolean {
    // `closest` also looks above the cell, but a click on the cell itself is settled by the first
    // test.
    return (
      target !== currentTarget && (target as HTMLElement).closest('input, select, button, a, kpt-grid-field') !== null
    );
  }
}
