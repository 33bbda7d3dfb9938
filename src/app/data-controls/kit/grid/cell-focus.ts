/** What can be pressed inside a cell. A field for editing has its own order. */
const controls = ':is(a, button, input, select):not(kpt-grid-field *)';

/** From where arrows lead on; in a field they belong to the text. */
const stops = 'td, td button:not(kpt-grid-field *)';

/**
 * The way of the keyboard through the body of a table. Tab stops there once: at the cell where somebody was, and at what
 * can be pressed in its row. Arrows lead to the other cells.
 */
export class CellFocus {
  /** Where somebody is: a field or a button, or the cell itself. */
  private place: { target: HTMLElement; cell: HTMLTableCellElement; row: Element | null; cellIndex: number } | null =
    null;
  /** How far down in the window that stands. */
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

  /** Asked about a row in a dialog, somebody is still there; and so is who loses the row by scrolling or deleting. */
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

  /** After rows, fields or buttons in the page have changed: what was moved or is gone has lost the focus. */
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
    const page = scroller.clientHeight - 2 * 90; // without head and foot
    const tops: Readonly<Record<string, number>> = {
      Home: 0,
      End: scroller.scrollHeight,
      PageUp: scroller.scrollTop - page,
    };
    scroller.scrollTop = tops[key] ?? scroller.scrollTop + page;
    // The rows that stand there come with the next frame.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        this.goOn(cellIndex);
      }),
    );
  }

  /** At the same height, as if the rows had moved below the finger. */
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

/** A row of one wide cell has only that. */
function cellOf(row: Element | null | undefined, index: number): HTMLTableCellElement | undefined {
  const cells = (row as HTMLTableRowElement | null | undefined)?.cells;
  return cells?.[Math.min(index, cells.length - 1)];
}
