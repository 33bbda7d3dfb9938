/*
 * Draws the part of the grid's rows that is in view and tells the host what was drawn. Rows become
 * lines, the virtualizer picks those in view, and `inView` gives them to the template with the
 * space to leave above and below. After rendering, `showRows` measures new elements and reports
 * them. The width of the scrolling element flows back into the choice of columns. Keys, clicks on
 * groups and drops are passed on to the grid, which also holds the dragged row and the editing
 * state.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { injectVirtualizer } from '@tanstack/angular-virtual';
import { chevronDownOutline, chevronForwardOutline } from 'ionicons/icons';
import { CellFocus } from './cell-focus';
import { ColumnsInView, isRoom } from './columns-in-view';
import { FilterRowComponent } from './filter-row-component';
import type { Grid, GridRow } from './grid';
import { captionOf, columnId, type GridColumn, hasValues, textOf, valueOf } from './grid-column';
import { GridFieldComponent } from './grid-field-component';
import { GridHeadComponent } from './grid-head-component';
import { GridRowComponent } from './grid-row-component';
import { RowCommandsComponent } from './row-commands-component';

/** A line of the table: a row, a group, or the details of a row. */
interface Line {
  /**
   * Has to be unique among all lines, because the virtualizer uses it as key. Details therefore
   * add a suffix to the id of their row.
   */
  readonly id: string;
  readonly kind: 'group' | 'row' | 'details';
  readonly row: GridRow;
  readonly rowIndex: number;
}

/** The table. Only the rows in view are drawn, however many there are. */
@Component({
  selector: 'kpt-grid-table',
  imports: [
    FilterRowComponent,
    GridFieldComponent,
    GridHeadComponent,
    GridRowComponent,
    IonIcon,
    NgTemplateOutlet,
    RowCommandsComponent,
  ],
  templateUrl: './grid-table-component.html',
  host: { '(keydown)': 'press($event)' },
})
export class GridTableComponent {
  readonly grid = input.required<Grid>();

  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  private readonly body = viewChild.required<ElementRef<HTMLElement>>('body');
  /**
   * The id of the line that a dragged row was last over, or null.
   */
  protected readonly over = signal<string | null>(null);
  /**
   * Takes functions because the elements don't exist yet when the fields are set up.
   */
  protected readonly focus = new CellFocus(
    () => this.scroller().nativeElement,
    () => this.body().nativeElement,
  );

  private readonly view = new ColumnsInView(this.grid, this.scroller);
  protected readonly columns = this.view.columns;
  protected readonly widths = this.view.widths;
  protected readonly totalWidth = this.view.totalWidth;

  protected readonly lines = computed(() =>
    this.grid()
      .rows()
      .flatMap((row, rowIndex): readonly Line[] => {
        const line = { id: row.id, row, rowIndex };
        if (row.getIsGrouped()) return [{ ...line, kind: 'group' }];
        const isOpen = this.grid().details.isOpen(this.grid().keyOf(row.original));
        const details = { id: `${row.id} details`, kind: 'details', row, rowIndex } as const;
        return isOpen ? [{ ...line, kind: 'row' }, details] : [{ ...line, kind: 'row' }];
      }),
  );
  private readonly virtualizer = injectVirtualizer<HTMLElement, HTMLTableRowElement>(() => ({
    count: this.lines().length,
    scrollElement: this.scroller(),
    // A first guess in pixels, which counts until a line has been measured.
    estimateSize: () => 40,
    useApplicationRefTick: false,
    overscan: Math.min(this.grid().settings().overscan, this.lines().length),
    // With ids as keys a measured height stays with its line when lines are added above it.
    getItemKey: (index) => this.lines()[index]?.id ?? index,
  }));
  protected readonly inView = computed(() => {
    const items = this.virtualizer.getVirtualItems();
    // The virtualizer may still have places beyond the end of a list that has become shorter. They
    // are dropped, and as they come last, the others still match their items.
    const lines = items
      .flatMap(({ index }) => this.lines()[index] ?? [])
      .map((line, i) => ({ ...line, index: items[i]?.index ?? 0 }));
    return { lines, above: items[0]?.start ?? 0, below: this.virtualizer.getTotalSize() - (items.at(-1)?.end ?? 0) };
  });

  protected readonly hasCount = computed(() =>
    this.columns().some((column) => columnId(column) === this.grid().settings().count.column),
  );

  protected readonly captionOf = captionOf;
  protected readonly columnId = columnId;
  protected readonly icons = { chevronDownOutline, chevronForwardOutline };
  /** The rows that the host was last told of, and for each element the row that it showed then. */
  private shownRows: readonly GridRow[] | undefined;
  /**
   * Held weakly, so elements that the table has dropped can be freed.
   */
  private readonly prepared = new WeakMap<Element, unknown>();

  constructor() {
    effect(() => {
      this.grid().hasMissingColumns.set(this.view.areSomeMissing());
    });
    afterRenderEffect(() => {
      // Read only so that this runs again when an edit starts or ends. What the focus itself reads
      // is untracked and triggers nothing.
      this.grid().editing.row();
      untracked(() => {
        this.focus.update();
      });
    });
    const observer = new ResizeObserver(([entry]) => {
      this.view.room.set(entry?.contentRect.width ?? 0);
    });
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
    });
    let observed: HTMLElement | undefined;
    afterRenderEffect(() => {
      const scroller = this.scroller().nativeElement;
      // Observes an element once, and not again after each rendering.
      if (scroller !== observed) observer.observe((observed = scroller));
      // This read makes the effect follow the lines in view. Telling the host is untracked,
      // because its handlers may read any signal.
      const { lines } = this.inView();
      untracked(() => {
        this.showRows(lines);
      });
    });
  }

  scrollToTop(): void {
    this.scroller().nativeElement.scrollTop = 0;
  }

  protected clickGroup({ row, rowIndex }: Line, event: Event): void {
    // A group has no item with a key of its own, so its row id is sent as key.
    this.grid().tell('rowClick', { key: row.id, data: row.original, rowIndex, rowType: 'group', event });
  }

  protected groupText({
    groupingColumnId,
    groupingValue,
    leafRows,
  }: GridRow & { leafRows?: readonly unknown[] }): string {
    const column =
      this.grid()
        .columns()
        .find((one) => columnId(one) === groupingColumnId) ?? {};
    // A column "City" with the value "Hanoi" and three rows gives: City: Hanoi (3 elements).
    // Without `leafRows` the number is 0.
    return `${captionOf(column)}: ${textOf(column, groupingValue)} (${String(leafRows?.length ?? 0)} elements)`;
  }

  protected detailsTemplate(): TemplateRef<unknown> | null {
    const template = this.grid().settings().masterDetail?.template;
    return typeof template === 'string' ? (this.grid().settings().templates[template] ?? null) : (template ?? null);
  }

  protected detailsContext({ original: data }: GridRow): object {
    const item = { key: this.grid().keyOf(data), data };
    // The same item under two names, so a template can take it with a plain `let-row` or with
    // `let-row="item"`.
    return { $implicit: item, item };
  }

  /** The values of all columns, shown as details if the host has no template for them. */
  protected facts({ original }: GridRow): readonly { caption: string; text: string }[] {
    return this.grid()
      .columns()
      .filter(hasValues)
      .map((column) => ({ caption: captionOf(column), text: textOf(column, valueOf(column, original)) }));
  }

  protected press(event: KeyboardEvent): void {
    // The host hears of the key before the focus moves, and learns whether something inside the
    // table has already handled it.
    this.grid().tell('keyDown', { event, handled: event.defaultPrevented });
    this.focus.move(event);
  }

  protected allowDrop({ id }: Line, event: DragEvent): void {
    if (!this.grid().draggedRow()) return;
    // Browsers allow a drop only where this is prevented. Anything but a row of the grid is left
    // to them.
    event.preventDefault();
    this.over.set(id);
  }

  protected drop({ row, rowIndex }: Line, event: DragEvent): void {
    const [grid, dragged] = [this.grid(), this.grid().draggedRow()];
    this.over.set(null);
    if (!dragged || dragged === row) return;
    event.preventDefault();
    // Only reports the move and leaves the order of the rows to the host. Both indexes count the
    // grid's rows, groups included but not details.
    grid.tell('reorder', {
      itemData: dragged.original,
      fromIndex: grid.rows().indexOf(dragged),
      toIndex: rowIndex,
      event,
    });
  }

  /** Measures new rows, which may be higher than expected, and tells the host of them. */
  private showRows(lines: readonly (Line & { index: number })[]): void {
    const body = this.body().nativeElement;
    const grid = this.grid();
    // Another array of rows counts as new even if it's empty, so the host hears `contentReady` for
    // an empty list too.
    let isNew = grid.rows() !== this.shownRows;
    this.shownRows = grid.rows();
    // Takes direct children only, as details may contain tables of their own.
    for (const element of body.querySelectorAll<HTMLTableRowElement>(':scope > tr[data-index]')) {
      // later the virtualizer itself measures the row again whenever its size changes
      if (!this.prepared.has(element)) this.virtualizer.measureElement(element);
      const line = lines.find(({ index }) => index === Number(element.dataset['index']));
      // An element is reported once for each row that it shows. If it's used again for another
      // row, the host is told again.
      if (!line || this.prepared.get(element) === line.row) continue;
      this.prepared.set(element, line.row);
      isNew = true;
      const { row, rowIndex, kind } = line;
      const record = {
        rowType: kind === 'row' ? 'data' : kind,
        rowIndex,
        key: grid.keyOf(row.original),
        data: row.original,
      };
      grid.tell('rowPrepared', { ...record, rowElement: element });
      if (kind === 'row') this.tellCells(element, record);
    }
    if (!isNew) return;
    // Comes after all rows have been reported, and once for the whole pass.
    this.focus.update();
    grid.tell('contentReady');
  }

  private tellCells(element: HTMLTableRowElement, record: { data: object }): void {
    // The cells of the row's tools come first. With two of them, the first column is in
    // `cells[2]`.
    const first = this.grid().tools().length;
    for (const [i, column] of this.columns().entries()) {
      // Such a column is skipped but still counts in `i`, so the columns after it keep their right
      // cells.
      if (isRoom(column)) continue;
      const value = valueOf(column, record.data);
      this.grid().tell('cellPrepared', {
        ...record,
        column,
        value,
        text: textOf(column, value),
        cellElement: element.cells[first + i],
      });
    }
  }

  protected isNewRowAt(place: 'top' | 'bottom'): boolean {
    const isBelow = /bottom|last/i.test(this.grid().settings().editing.newRowPosition);
    return this.grid().editing.newRow() !== null && isBelow === (place === 'bottom');
  }

  protected isEditable(column: GridColumn): boolean {
    // The same conditions on a column as for opening a cell by a click: it needs a field, and
    // editing is allowed unless it's turned off.
    return Boolean(column.dataField) && column.allowEditing !== false;
  }
}
