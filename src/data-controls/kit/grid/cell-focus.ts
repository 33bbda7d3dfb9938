/** Links and buttons inside cells. Fields for editing keep their own tab order. */
const controls = ':is(a, button, input, select):not(kpt-grid-field *)';

/** Elements from which arrow keys lead to another cell. In a field they move within the text. */
const stops = 'td, td button:not(kpt-grid-field *)';

/**
 * Keyboard navigation in the table's body. Tab stops only at the last used cell and its row's buttons; arrow keys lead
 * to the other cells.
 */
export class CellFocus {
  /** The element with the focus, and its cell. */
  private place: { target: HTMLElement; cell: HTMLTableCellElement; row: Element | null; cellIndex: number } | null =
    null;
  /** The cell's distance from the top of the window. */
  private top = 0;

  constructor(
    private readonly scroller: () => HTMLElement,
    private readonly body: () => HTMLElement,
  ) {}

  enter(event: Event): void {
    const target = event.target as HTMLElement;
    const cell = target.closest('td');
    if (!cell) return;
    if (cell !== this.reachable()) this.reach(cell);
    this.place = { target, cell, row: cell.parentElement, cellIndex: cell.cellIndex };
    this.top = cell.getBoundingClientRect().top;
  }

  /**
   * Forgets the place when the focus leaves the table, but not for a dialog about the row, nor if the row has been
   * removed.
   */
  leave({ relatedTarget }: FocusEvent): void {
    if ((relatedTarget as HTMLElement | null)?.closest('dialog')) return;
    setTimeout(() => {
      if (this.place?.cell.isConnected && !this.place.cell.contains(document.activeElement)) this.place = null;
    });
  }

  move(event: KeyboardEvent): void {
    const cell = (event.target as HTMLElement).closest('td');
    if (!cell || event.defaultPrevented || !(event.target as HTMLElement).matches(stops)) return;
    const row = cell.parentElement;
    const target = {
      ArrowLeft: cell.previousElementSibling,
      ArrowRight: cell.nextElementSibling,
      ArrowUp: cellOf(row?.previousElementSibling, cell.cellIndex),
      ArrowDown: cellOf(row?.nextElementSibling, cell.cellIndex),
    }[event.key];
    if (target instanceof HTMLElement && target.hasAttribute('tabindex')) {
      event.preventDefault();
      target.focus();
    } else if (/^(Page|Home|End)/.test(event.key)) {
      event.preventDefault();
      this.turnPage(event.key, cell.cellIndex);
    }
  }

  /** Gives the focus back if a change of the table has moved or removed its element. */
  update(): void {
    const reachable = this.reachable() ?? this.body().querySelector<HTMLTableCellElement>('td[tabindex]');
    if (reachable) this.reach(reachable);
    if (!this.place) return;
    const { target, cell, row, cellIndex } = this.place;
    const next = [target, cell, cellOf(row, cellIndex)].find((one) => one?.isConnected);
    if (next) {
      if (document.activeElement === document.body) next.focus({ preventScroll: true });
      return;
    }
    this.place = null;
    setTimeout(() => {
      if (document.activeElement === document.body) this.goOn(cellIndex);
    });
  }

  private turnPage(key: string, cellIndex: number): void {
    const scroller = this.scroller();
    if (key === 'Home') this.top = -Infinity;
    if (key === 'End') this.top = Infinity;
    const page = scroller.clientHeight - 2 * 90; // without the table's head and foot
    const tops: Readonly<Record<string, number>> = {
      Home: 0,
      End: scroller.scrollHeight,
      PageUp: scroller.scrollTop - page,
    };
    scroller.scrollTop = tops[key] ?? scroller.scrollTop + page;
    // Two frames later the rows at that place are drawn.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        this.goOn(cellIndex);
      }),
    );
  }

  /** Focuses the cell that now stands where the last one stood. */
  private goOn(cellIndex: number): void {
    const rows = [...this.body().querySelectorAll<HTMLTableRowElement>(':scope > tr[data-index]')];
    const row = rows.find((one) => one.getBoundingClientRect().bottom > this.top) ?? rows.at(-1);
    cellOf(row, cellIndex)?.focus({ preventScroll: true });
  }

  private reachable(): HTMLTableCellElement | null {
    return this.body().querySelector('td[tabindex="0"]');
  }

  private reach(cell: HTMLTableCellElement): void {
    this.reachable()?.setAttribute('tabindex', '-1');
    cell.setAttribute('tabindex', '0');
    for (const control of this.body().querySelectorAll(controls)) {
      if (cell.parentElement?.contains(control)) control.removeAttribute('tabindex');
      else control.setAttribute('tabindex', '-1');
    }
  }
}

/** Group rows have a single cell. */
function cellOf(row: Element | null | undefined, index: number): HTMLTableCellElement | undefined {
  const cells = (row as HTMLTableRowElement | null | undefined)?.cells;
  return cells?.[Math.min(index, cells.length - 1)];
}
