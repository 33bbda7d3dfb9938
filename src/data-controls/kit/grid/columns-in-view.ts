/*
 * Works out the drawn columns in steps: natural widths are measured, columns that don't fit are
 * left out, the rest are stretched to the free room, and a horizontal virtualizer picks those in
 * view. Everything derives from the grid's signals and from `room`, which has to be set from
 * outside. `columns` and `widths` both come from `inView`, but `widths` also counts the tool and
 * command cells at the sides.
 */
import { computed, type ElementRef, linkedSignal, type Signal, signal, untracked } from '@angular/core';
import { injectVirtualizer } from '@tanstack/angular-virtual';
import { fittingColumns, measureColumns, spreadWidths } from './column-widths';
import type { Grid } from './grid';
import { columnId, type GridColumn } from './grid-column';

const toolWidth = 44;
const commandsWidth = 140;
/** Names of empty columns that stand in for those out of view. */
const rooms = ['room before', 'room after'] as const;

/** Finds out which columns are drawn, and how wide. */
export class ColumnsInView {
  /** The width of the table's area, in pixels. */
  readonly room = signal(0);

  /** Measured once for a set of columns, which keep their widths on all pages. */
  private readonly ownWidths = linkedSignal<readonly unknown[], ReadonlyMap<string, number>>({
    // The ids are sorted, so moving a column doesn't cause a new measurement.
    source: () => {
      const { columns, settings, source } = this.grid();
      const ids = columns().map(columnId).sort().join();
      return settings().columnAutoWidth ? [ids, source().items().length > 0] : [];
    },
    computation: ([ids, hasItems], previous) => {
      if (ids === undefined) return new Map();
      // Every new page yields a new source array and runs this again. Widths are kept if the ids
      // are the same and rows were there last time; widths measured from captions alone are
      // replaced once rows arrive.
      if (previous?.source[0] === ids && previous.source[1]) return previous.value;
      const items = hasItems ? untracked(this.grid().source().items) : [];
      return measureColumns(untracked(this.grid().columns), items, getComputedStyle(document.body).font);
    },
  });
  private readonly sideWidth = computed(
    () => this.grid().tools().length * toolWidth + (this.grid().hasCommands() ? commandsWidth : 0),
  );
  /**
   * With a room of 784, one tool and commands, 784 - 44 - 140 leaves 600. Columns of 100 and 200
   * are then stretched to 200 and 400.
   */
  private readonly free = computed(() => this.room() - this.sideWidth());
  private readonly shown = computed(() => {
    const columns = this.grid().visibleColumns();
    // Until the room is known, `free` isn't positive, and fitting would leave a single column.
    const isNarrow = this.grid().settings().columnHidingEnabled && this.free() > 0;
    return isNarrow ? fittingColumns(columns, this.ownWidths(), this.free()) : columns;
  });
  /** Whether some columns don't fit. */
  readonly areSomeMissing = computed(() => this.shown().length < this.grid().visibleColumns().length);
  private readonly shownWidths = computed(() => spreadWidths(this.shown(), this.ownWidths(), this.free()));
  private readonly virtualizer = injectVirtualizer<HTMLElement, HTMLElement>(() => {
    const [columns, widths] = [this.shown(), this.shownWidths()];
    return {
      horizontal: true,
      count: columns.length,
      scrollElement: this.scroller(),
      estimateSize: (index) => widths[index] ?? 0,
      // The width is part of the key, so a size kept for the old width isn't used for the new one.
      getItemKey: (index) => `${columnId(columns[index] ?? {})} ${String(widths[index])}`,
      overscan: 4,
      useApplicationRefTick: false,
    };
  });

  private readonly inView = computed<readonly (readonly [GridColumn, number])[]>(() => {
    const all = this.shown().map((column, i) => [column, this.shownWidths()[i] ?? 0] as const);
    const total = this.shownWidths().reduce((sum, width) => sum + width, 0);
    const items = this.virtualizer.getVirtualItems();
    const [first, last] = [items[0], items.at(-1)];
    // Stretched widths are fractions whose sum can slightly exceed the room, hence the pixel of
    // tolerance. All columns are also drawn while the virtualizer has no items yet.
    if (!this.grid().settings().areColumnsVirtual || total <= this.free() + 1 || !first || !last) return all;
    const toRoom = (place: 0 | 1, width: number) => (width > 0 ? [[{ name: rooms[place] }, width] as const] : []);
    return [...toRoom(0, first.start), ...all.slice(first.index, last.index + 1), ...toRoom(1, total - last.end)];
  });
  readonly columns = computed(() => this.inView().map(([column]) => column));
  readonly widths = computed(() => [
    ...this.grid()
      .tools()
      .map(() => toolWidth),
    ...this.inView().map(([, width]) => width),
    ...(this.grid().hasCommands() ? [commandsWidth] : []),
  ]);
  readonly totalWidth = computed(() => this.widths().reduce((sum, width) => sum + width, 0));

  constructor(
    private readonly grid: Signal<Grid>,
    private readonly scroller: Signal<ElementRef<HTMLElement>>,
  ) {}
}

export function isRoom({ name }: GridColumn): boolean {
  return rooms.some((room) => room === name);
}
