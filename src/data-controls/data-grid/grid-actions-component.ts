/*
 * Shows a button that opens a menu for one grid row, or nothing while there is no grid or no
 * entry. The host's own entries stand between Edit and Delete, which are handed to the grid and
 * left out while the row is being edited.
 */
import { Component, computed, input, signal } from '@angular/core';
import type { Grid } from '../kit/grid/grid';
import type { GridCell } from '../kit/grid/grid-cell';
import { GridMenuComponent, type MenuItem } from '../kit/grid/grid-menu-component';
import type { GridRowAction } from './grid-row-action';

/** The menu of a row. */
@Component({
  selector: 'kpt-grid-actions',
  imports: [GridMenuComponent],
  template: `
    @if (dxGrid() && items().length > 0) {
      <button
        #button
        type="button"
        class="kpt-link grid-actions-dropdown-button"
        [attr.aria-expanded]="isOpen()"
        (click)="$event.stopPropagation(); isOpen.set(!isOpen())"
      >
        Actions
      </button>
      <kpt-grid-menu [anchor]="button" [items]="items()" [(isOpen)]="isOpen" />
    }
  `,
})
export class GridActionsComponent {
  readonly dxGrid = input<Grid>();
  readonly row = input.required<GridCell>();
  readonly actions = input<readonly GridRowAction[] | null>(null);
  readonly isEditing = input(false);
  readonly dxEditEnabled = input(false);
  readonly dxDeleteEnabled = input(false);

  /**
   * Shared with the menu by two-way binding, so the button's `aria-expanded` stays right when the
   * menu closes itself.
   */
  protected readonly isOpen = signal(false);
  /**
   * Only an exact `false` from `visible` hides an entry, and only an exact `true` from `disabled`
   * disables it. An entry without these callbacks is therefore shown and enabled.
   */
  protected readonly items = computed<readonly MenuItem[]>(() => {
    const isEditing = this.isEditing();
    const own = (this.actions() ?? [])
      .filter(({ visible }) => visible?.(this.row(), isEditing) !== false)
      .map(({ text, disabled, onActionButtonClick }) => ({
        text,
        disabled: disabled?.(this.row(), isEditing) === true,
        run: () => {
          onActionButtonClick(this.row());
        },
      }));
    // The index is looked up on the click, not when the list is built.
    const edit = { text: 'Edit', run: () => void this.dxGrid()?.editRow(this.findRow()) };
    const remove = { text: 'Delete', run: () => void this.dxGrid()?.deleteRow(this.findRow()) };
    return [
      ...(this.dxEditEnabled() && !isEditing ? [edit] : []),
      ...own,
      ...(this.dxDeleteEnabled() && !isEditing ? [remove] : []),
    ];
  });

  /** Where the row stands now: sorting or filtering may have moved it. */
  private findRow(): number {
    // A row without a key falls back on the index it came with. With a key, -1 stands for a
    // missing grid or an answer of null or undefined.
    const { key, rowIndex } = this.row();
    return key === undefined ? rowIndex : (this.dxGrid()?.getRowIndexByKey(key) ?? -1);
  }
}
