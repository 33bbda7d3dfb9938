/*
 * Draws one row of the grid and turns clicks, keys and loss of focus in its cells into selecting
 * and editing. The cells are derived from the row, its index and the columns; the handlers get
 * such a cell back and take key, data and column from it. No state of its own is kept here: what
 * is selected, unfolded or being edited is asked of the grid, which all changes go to as well.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, type TemplateRef } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDownOutline, chevronForwardOutline, reorderTwoOutline } from 'ionicons/icons';
import { isRoom } from './columns-in-view';
import type { Grid, GridRow } from './grid';
import type { GridCell } from './grid-cell';
import { alignmentOf, columnId, type GridColumn, textOf, valueOf } from './grid-column';
import { GridFieldComponent } from './grid-field-component';
import { pressEnded } from './press-ended';
import { RowCommandsComponent } from './row-commands-component';

/** One item, cell by cell. */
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
    const [grid, { original: data }, rowIndex] = [this.grid(), this.row(), this.rowIndex()];
    return this.columns().map((column): GridCell => {
      const value = valueOf(column, data);
      return { component: grid, column, key: this.key(), data, value, text: textOf(column, value), rowIndex };
    });
  });
  /**
   * A template reaches only members of its class, so the imported functions and icons are held as
   * fields.
   */
  protected readonly alignmentOf = alignmentOf;
  protected readonly columnId = columnId;
  protected readonly isRoom = isRoom;
  protected readonly icons = { chevronDownOutline, chevronForwardOutline, reorderTwoOutline };

  /**
   * The template for editing counts only while the whole row is edited, not for a single open
   * cell. A column without one keeps its usual template, and a name the settings don't know gives
   * null.
   */
  protected templateOf({ column }: GridCell): TemplateRef<unknown> | null {
    const name = this.grid().editing.isRowEdited(this.key())
      ? (column.editCellTemplate ?? column.cellTemplate)
      : column.cellTemplate;
    return this.grid().settings().templates[name ?? ''] ?? null;
  }

  protected click(cell: GridCell, event: MouseEvent): void {
    if ((event.target as HTMLElement).closest('[popover]')) return; // a menu of the row
    const { component: grid, key, data, column, value, text, rowIndex } = cell;
    const record = { key, data, column, value, text, rowIndex, cellElement: event.currentTarget, event };
    grid.tell('cellClick', record);
    grid.tell('rowClick', { key, data, rowIndex, rowType: 'data', event });
    // The host has been told by now, but pressing a field, button or link in the cell neither
    // selects the row nor opens the cell.
    if (this.isField(event)) return;
    const chosen = { isAdded: event.ctrlKey || event.metaKey, isRange: event.shiftKey };
    grid.select(this.row(), chosen);
    // With Ctrl, Meta or Shift held the click only selects; a plain one also opens the cell.
    if (!chosen.isAdded && !chosen.isRange) this.edit(cell);
  }

  /** As a click does it. In a field Enter saves and Escape gives up. */
  protected press(cell: GridCell, event: KeyboardEvent): void {
    const [target, own] = [event.target as HTMLElement, event.currentTarget as HTMLElement];
    if (target === own) {
      if (event.key === 'Enter') this.edit(cell);
      if (event.key !== ' ') return;
      // Otherwise the space bar would scroll as well.
      event.preventDefault();
      this.grid().select(this.row(), { isAdded: true, isRange: event.shiftKey });
    } else if (target.matches('kpt-grid-field :not(button)') && ['Enter', 'Escape'].includes(event.key)) {
      void this.leaveField(event.key, own);
    }
  }

  private async leaveField(key: string, cell: HTMLElement): Promise<void> {
    const { editing } = this.grid();
    if (key === 'Escape') editing.cancel();
    else await editing.save();
    // After a refusal the row is still open and the focus stays in its field. Once closed, the
    // cell takes it, so that the arrows lead on from there.
    if (!editing.row()) cell.focus();
  }

  /** A single cell is saved when somebody goes on. */
  protected async leave({ currentTarget, relatedTarget }: FocusEvent): Promise<void> {
    const { editing } = this.grid();
    const left = editing.row();
    const isInside = (currentTarget as HTMLElement).contains(relatedTarget as Node | null);
    if (isInside || !left?.column) return;
    await pressEnded();
    // While the press was awaited, Escape or the opening of another cell may have closed this one.
    // Each opening sets a new object, so comparing identity tells even the same cell opened again.
    if (editing.row() === left) await editing.save();
  }

  private edit({ column, key, data }: GridCell): void {
    const { mode, allowUpdating } = this.grid().settings().editing;
    // Starting again would first close the open cell, and save what was typed so far.
    const isOpen = this.grid().editing.isEdited(key, column);
    if (allowUpdating && mode === 'cell' && column.dataField && column.allowEditing !== false && !isOpen) {
      void this.grid().editing.start(key, data, column);
    }
  }

  /**
   * The cell itself is ruled out first, since closest() also climbs to elements around the cell.
   */
  private isField({ target, currentTarget }: Event): boolean {
    return (
      target !== currentTarget && (target as HTMLElement).closest('input, select, button, a, kpt-grid-field') !== null
    );
  }
}
