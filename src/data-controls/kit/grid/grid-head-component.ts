/*
 * Handles the heading row of the grid: sorting and grouping by menu, moving columns by drag and
 * drop, and resizing them at their edge. The grid keeps the columns, their order and widths; this
 * component holds only which menu is open and which heading a drag is over. A drag starts by
 * storing the column's id in the grid, and `allowDrop` and `drop` act on that id. Cells are found
 * by position, after the cells of the grid's tools, so the order of `columns` must match the order
 * of the cells.
 */
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { arrowDownOutline, arrowUpOutline } from 'ionicons/icons';
import { isRoom } from './columns-in-view';
import type { Grid } from './grid';
import { alignmentOf, canGroup, captionOf, columnId, type GridColumn, hasValues } from './grid-column';
import { GridMenuComponent, type MenuItem } from './grid-menu-component';
import { HeaderFilterComponent } from './header-filter-component';

/**
 * In pixels, the least width a dragged edge leaves to a column.
 */
const narrowest = 50;

/** The columns' names: pressed to sort, dragged to move, dragged at their edge to resize. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- a table takes no other element around its cells
  selector: 'tr[kptGridHead]',
  imports: [GridMenuComponent, HeaderFilterComponent, IonIcon],
  templateUrl: './grid-head-component.html',
})
export class GridHeadComponent {
  readonly grid = input.required<Grid>();
  readonly columns = input.required<readonly GridColumn[]>();

  protected readonly menuOf = signal<string | null>(null);
  protected readonly over = signal<string | null>(null);
  /**
   * `every` is true for an empty list, so the length is checked first: without rows nothing counts
   * as selected. Only the items in the current source are looked at.
   */
  protected readonly areAllSelected = computed(() => {
    const items = this.grid().source().items();
    return items.length > 0 && items.every((item) => this.grid().isKeySelected(this.grid().keyOf(item)));
  });
  /**
   * A template reaches only members of its class, so the imported functions are made available
   * here.
   */
  protected readonly captionOf = captionOf;
  protected readonly alignmentOf = alignmentOf;
  protected readonly columnId = columnId;
  protected readonly isRoom = isRoom;
  protected readonly hasValues = hasValues;
  private readonly element = inject<ElementRef<HTMLTableRowElement>>(ElementRef).nativeElement;
  protected readonly icons = { arrowDownOutline, arrowUpOutline };

  protected ariaSort({ sortOrder }: GridColumn): string | null {
    if (!sortOrder) return null;
    return sortOrder === 'asc' ? 'ascending' : 'descending';
  }

  /** Opens a column's menu, which offers to group by it without dragging. */
  protected openMenu(column: GridColumn, event: Event): void {
    // Returns before `preventDefault`, so the browser's own response to the event remains when
    // there is nothing to offer.
    if (!this.grid().settings().groupingEnabled || this.menu(column).length === 0) return;
    event.preventDefault();
    this.menuOf.set(columnId(column));
  }

  protected menu(column: GridColumn): readonly MenuItem[] {
    const grid = this.grid();
    const sort = (order: 'asc' | 'desc' | null) => () => {
      grid.sortAs(column, order);
    };
    const sortings = [
      { text: 'Sort Ascending', run: sort('asc') },
      { text: 'Sort Descending', run: sort('desc') },
      ...(column.sortOrder ? [{ text: 'Clear Sorting', run: sort(null) }] : []),
    ];
    // The focus has to move first, because grouping can take this heading away and the focus with
    // it.
    const group = () => {
      this.giveFocusOn();
      grid.groupBy(columnId(column));
    };
    return [
      ...(grid.canSort(column) ? sortings : []),
      ...(canGroup(column) ? [{ text: 'Group by This Column', run: group }] : []),
    ];
  }

  /** Moves the focus to a neighbouring column before this one goes. */
  private giveFocusOn(): void {
    const heads = [...this.element.querySelectorAll<HTMLElement>('button.sort')];
    const index = heads.findIndex((head) => head === document.activeElement);
    // The next heading is preferred, then the previous one. If none has the focus the index is -1,
    // and the first heading gets it.
    (heads[index + 1] ?? heads[index - 1])?.focus();
  }

  protected buttonOf(index: number): HTMLElement {
    // The tools' cells come first, so column 0 after two tools is cell 2. The row itself stands in
    // if the cell has no button.
    return this.element.cells[this.grid().tools().length + index]?.querySelector('button') ?? this.element;
  }

  protected drag(column: GridColumn, event: DragEvent): void {
    event.dataTransfer?.setData('text/plain', captionOf(column)); // some browsers drag only elements that have data
    this.grid().draggedColumn.set(columnId(column));
  }

  protected allowDrop(column: GridColumn, event: DragEvent): void {
    // Without a dragged column, such as when a file is dragged over, the browser's default stays
    // and nothing can be dropped here.
    if (!this.grid().draggedColumn()) return;
    event.preventDefault();
    this.over.set(columnId(column));
  }

  /** Puts the dragged column in the place of this one. */
  protected drop(column: GridColumn, event: DragEvent): void {
    event.preventDefault();
    const [grid, id] = [this.grid(), this.grid().draggedColumn()];
    if (id) grid.dropColumn(id, columnId(column));
    this.over.set(null);
  }

  /**
   * Changes the width of a column while its edge is dragged. The others keep theirs, except the next one if both share
   * the room.
   */
  protected resize(index: number, event: PointerEvent): void {
    event.preventDefault();
    // Leaves out the tools' cells in front and whatever follows the columns, so that `widths` and
    // `ids` line up by index.
    const heads = [...this.element.cells].slice(
      this.grid().tools().length,
      this.grid().tools().length + this.columns().length,
    );
    const widths = heads.map((head) => head.offsetWidth);
    const ids = this.columns().map(columnId);
    // The last column has no neighbour to share with, so it's resized alone even in this mode.
    const isShared = this.grid().settings().columnResizingMode === 'nextColumn' && index + 1 < widths.length;
    const [width = 0, next = 0] = [widths[index], widths[index + 1]];
    const edge = event.currentTarget as HTMLElement;
    const dragging = new AbortController();
    // Capturing the pointer keeps its events coming to the edge when it moves off this narrow
    // strip.
    edge.setPointerCapture(event.pointerId);
    edge.addEventListener(
      'pointermove',
      ({ clientX }) => {
        // Widths are counted from where the drag began, so moves don't add up. With widths 120 and
        // 100 sharing the room, the change stays between -70 and 50: a pointer 80 to the right
        // gives 170 and 50. Alone, a column has no upper limit.
        const most = isShared ? next - narrowest : Infinity;
        const change = Math.min(Math.max(clientX - event.clientX, narrowest - width), most);
        const changed = widths.with(index, width + change);
        // All widths are passed on, not just the changed ones, so the other columns are held at
        // their measured size.
        this.grid().setWidths(ids, isShared ? changed.with(index + 1, next - change) : changed);
      },
      { signal: dragging.signal },
    );
    for (const end of ['pointerup', 'pointercancel']) {
      edge.addEventListener(
        end,
        () => {
          // Ends the drag by removing all three listeners at once, including this one.
          dragging.abort();
        },
        { signal: dragging.signal },
      );
    }
  }
}
