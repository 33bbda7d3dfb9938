/*
 * Lists the columns that the grid is grouped by and turns a dropped column header into a further
 * group. The dragged column is known from the grid's `draggedColumn` and not from the drop event,
 * so it must be set before the drag gets here. `allowDrop` decides whether the panel accepts it,
 * and `drop` passes the id to `Grid.groupBy`.
 */
import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { closeOutline } from 'ionicons/icons';
import type { Grid } from './grid';
import { canGroup, captionOf, columnId, type GridColumn } from './grid-column';

/** A column dropped here groups the rows by its values. */
@Component({
  selector: 'kpt-group-panel',
  imports: [IonIcon],
  host: { '(dragover)': 'allowDrop($event)', '(drop)': 'drop($event)' },
  template: `
    @for (column of grid().groups(); track columnId(column)) {
      <span class="kpt-tag"
        ><button type="button" class="name" title="Sort the other way" (click)="turn(column)">
          {{ captionOf(column) }} {{ column.sortOrder === 'desc' ? '↓' : '↑' }}
        </button>
        <button
          type="button"
          [attr.aria-label]="'Do not group by ' + captionOf(column)"
          (click)="grid().ungroup(columnId(column))"
        >
          <ion-icon [icon]="icons.closeOutline" aria-hidden="true" /></button
      ></span>
    } @empty {
      Drag a column header here to group by that column
    }
  `,
})
export class GroupPanelComponent {
  readonly grid = input.required<Grid>();
  protected readonly captionOf = captionOf;
  protected readonly columnId = columnId;
  protected readonly icons = { closeOutline };

  protected turn(column: GridColumn): void {
    // A group without a sort order is shown with ↑ and so turns to `desc` first.
    this.grid().patchColumn(columnId(column), { sortOrder: column.sortOrder === 'desc' ? 'asc' : 'desc' });
  }

  protected allowDrop(event: DragEvent): void {
    const dragged = this.grid()
      .columns()
      .find((column) => columnId(column) === this.grid().draggedColumn());
    // Browsers refuse a drop unless `dragover` is canceled, so a column that can't be grouped
    // never reaches `drop` this way.
    if (dragged && canGroup(dragged)) event.preventDefault();
  }

  protected drop(event: DragEvent): void {
    event.preventDefault();
    const id = this.grid().draggedColumn();
    if (id) this.grid().groupBy(id);
  }
}
