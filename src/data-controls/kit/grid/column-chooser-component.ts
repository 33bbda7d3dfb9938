/*
 * Shows a dialog in which columns are searched by caption and switched on or off. The list is
 * built only while the dialog is open, and each checkbox writes straight to the grid through
 * `patchColumn`, so there is nothing to confirm or undo on closing.
 */
import { Component, computed, input, linkedSignal, model } from '@angular/core';
import { DialogComponent } from '../dialog-component';
import type { Grid } from './grid';
import { captionOf, columnId, type GridColumn } from './grid-column';

@Component({
  selector: 'kpt-column-chooser',
  imports: [DialogComponent],
  template: `
    <kpt-dialog
      heading="Display Columns"
      height="90%"
      maxHeight="90%"
      [visible]="isOpen()"
      (dismissed)="isOpen.set(false)"
    >
      @if (isOpen()) {
        <div class="kpt-choices">
          <input type="search" placeholder="Search" aria-label="Search columns" (input)="search($event)" />
          @for (column of shown(); track columnId(column)) {
            <label
              ><input type="checkbox" [checked]="column.visible !== false" (change)="toggle(column)" />
              {{ captionOf(column) }}</label
            >
          }
        </div>
      }
    </kpt-dialog>
  `,
})
export class ColumnChooserComponent {
  readonly grid = input.required<Grid>();
  readonly isOpen = model(false);

  protected readonly captionOf = captionOf;
  protected readonly columnId = columnId;
  /**
   * Goes back to empty whenever the dialog opens or closes, in step with the search field, which
   * is created anew each time.
   */
  private readonly sought = linkedSignal({ source: this.isOpen, computation: () => '' });
  protected readonly shown = computed(() =>
    this.grid()
      .columns()
      .filter((column) => captionOf(column).toLowerCase().includes(this.sought().toLowerCase())),
  );

  protected search({ target }: Event): void {
    this.sought.set((target as HTMLInputElement).value);
  }

  protected toggle(column: GridColumn): void {
    // A missing `visible` counts as shown: undefined becomes false, and false becomes true.
    this.grid().patchColumn(columnId(column), { visible: column.visible === false });
  }
}
