import { computed, signal } from '@angular/core';
import { type CellChange, CellChanges, type Typed } from './cell-changes';
import { columnId, type GridColumn } from './grid-column';
import { isCanceled } from './grid-event';
import { GridSaving, type SavedGrid } from './grid-saving';
import { type GridSource, withFields } from './grid-source';
import { OpenFields } from './open-fields';

/** What editing needs of the grid that it happens in. */
interface EditedGrid extends SavedGrid {
  readonly source: () => { items(): readonly unknown[] };
  /** The functions that bring the rows; null for a list. */
  readonly hostSource: () => GridSource | null;
  isListed(key: unknown): boolean;
  deselect(key: unknown): void;
}

interface EditedRow {
  /** None yet for a new one. */
  readonly key: unknown;
  readonly data: object;
  /** The functions that it was opened from: by now the host may show the rows of others. */
  readonly source: GridSource | null;
  readonly isNew: boolean;
  /** The one cell that is edited; null for the whole row. */
  readonly column: string | null;
}

/** What is open to be typed into: one cell, which is done with once it is left, or one row, until it is stored. */
export class GridEditing {
  readonly row = signal<EditedRow | null>(null);
  /** Why what is open can't be closed, or what became of it. */
  readonly problem = signal('');
  /** The row that somebody is asked about. */
  readonly toDelete = signal<{ key: unknown; data: unknown; source: GridSource | null } | null>(null);
  readonly newRow = computed(() => (this.row()?.isNew ? this.row() : null));
  readonly fields = new OpenFields();
  readonly cells: CellChanges;
  private readonly host: GridSaving;
  /** While a whole row is on its way nothing in it can be typed. The answer: whether it was closed. */
  private readonly saving = signal<Promise<boolean> | null>(null);
  readonly isSaving = computed(() => this.saving() !== null);
  /** Who waits for a row to be saved may be overtaken by who asks later. */
  private lastAsked = 0;

  constructor(private readonly grid: EditedGrid) {
    this.host = new GridSaving(grid);
    this.cells = new CellChanges(() => grid.source().items(), grid.hostSource);
  }

  isEdited(key: unknown, column: GridColumn): boolean {
    const row = this.row();
    if (!row || row.isNew || row.key !== key || column.allowEditing === false) return false;
    return row.column === null ? Boolean(column.dataField) : row.column === columnId(column);
  }

  isRowEdited(key: unknown): boolean {
    const row = this.row();
    return Boolean(row && !row.isNew && row.key === key && row.column === null);
  }

  /** With what was typed since. */
  valueOf(column: GridColumn): unknown {
    return this.fields.valueOf(column, this.row()?.data);
  }

  /** The whole row, or one cell of it. What was open before is closed first. */
  async start(key: unknown, data: object, column: GridColumn | null = null): Promise<void> {
    const source = this.grid.hostSource();
    await this.openNext(async () => {
      if (await isCanceled(this.grid.tell('editingStart', { key, data, column }))) return null;
      return { key, data, source, isNew: false, column: column && columnId(column) };
    });
  }

  async addRow(): Promise<void> {
    const source = this.grid.hostSource();
    await this.openNext(async () => {
      const event = this.grid.tell('insertingStart', { data: {} });
      await event['promise'];
      return { key: undefined, data: event.data as object, source, isNew: true, column: null };
    });
  }

  /** Gives up what was typed, and what was refused before. A row that is on its way may arrive all the same. */
  cancel(): void {
    const [row, isSaving] = [this.row(), this.isSaving()];
    if (!row) return;
    this.lastAsked++; // who waits for the row to be saved waits no longer
    this.grid.tell('editCanceled', { key: row.key, data: row.data, changes: this.fields.typed() });
    this.cells.forget(this.refusedIn(row));
    this.close();
    if (!isSaving) return;
    this.host.letGo(row.key);
    this.problem.set('The change may not have been saved.');
    this.grid.refresh();
  }

  /** As Enter does it: what was refused before is sent again, mended or not. */
  async save(): Promise<boolean> {
    const row = this.row();
    if (row) this.fields.typed.update((typed) => ({ ...toTyped(this.refusedIn(row)), ...typed }));
    return this.leave();
  }

  /** Closes what is open: a cell at once, a row when it is stored. Answers whether nothing is open any more. */
  async leave(): Promise<boolean> {
    const [row, typed] = [this.row(), this.fields.typed()];
    if (!row || this.isSaving()) return this.saving() ?? true;
    const refusal = this.fields.firstRefusal();
    if (refusal) return this.keepOpen(row, refusal);
    const isChanged = Object.keys(typed).length > 0;
    if (row.column === null && (row.isNew || isChanged)) {
      this.problem.set('');
      this.saving.set(this.store(row, typed));
      return this.saving() ?? true;
    }
    if (isChanged) void this.cells.send(row.key, typed, this.update(row, typed), row.source);
    this.close();
    return true;
  }

  /** Asks first, if there are words for it. */
  async deleteRow(key: unknown, data: unknown): Promise<void> {
    const source = this.grid.hostSource();
    if (this.grid.settings().editing.confirmDeleteMessage) this.toDelete.set({ key, data, source });
    else await this.remove(key, data, source);
  }

  async remove(key: unknown, data: unknown, source = this.grid.hostSource()): Promise<void> {
    this.problem.set('');
    try {
      const finish = await this.host.remove(key, data, source);
      this.cells.forget(this.cells.of(key, source));
      this.grid.deselect(key);
      finish();
    } catch (failure) {
      this.problem.set((failure as Error).message);
    }
  }

  /** The host is told of the row with what was stored since it was loaded. */
  private update({ key, data, source }: EditedRow, typed: Typed): ReturnType<GridSaving['update']> {
    const stored = this.cells.of(key, source).filter(({ state }) => state === 'stored');
    return this.host.update(key, source ? withFields(data, toTyped(stored)) : data, typed, source);
  }

  /** Once somebody has let go of the row its answer changes nothing here. */
  private async store(row: EditedRow, typed: Typed): Promise<boolean> {
    const { key, data, source, isNew } = row;
    try {
      const finish = await (isNew ? this.host.insert(data, typed, source) : this.update(row, typed));
      if (this.row() === row) {
        if (!isNew) this.cells.put(key, typed, 'stored', source);
        this.close();
      }
      finish();
      return true;
    } catch (failure) {
      if (this.row() !== row) return true;
      this.saving.set(null);
      return this.keepOpen(row, (failure as Error).message);
    }
  }

  /** Unless its row is gone: nobody could mend what is wrong with it. */
  private keepOpen(row: EditedRow, problem: string): boolean {
    const isGone = !row.isNew && !this.grid.isListed(row.key);
    if (isGone) this.close();
    this.problem.set(isGone ? 'This row is no longer in the list. Its last change was not saved.' : problem);
    return isGone;
  }

  /** After what was open before. */
  private async openNext(prepare: () => Promise<EditedRow | null>): Promise<void> {
    const asked = ++this.lastAsked;
    if (!(await this.leave()) || asked !== this.lastAsked) return;
    const row = await prepare();
    if (row && asked === this.lastAsked) this.open(row);
  }

  private open(row: EditedRow): void {
    this.fields.open(toTyped(this.cells.of(row.key, row.source)));
    this.row.set(row);
  }

  private close(): void {
    this.problem.set('');
    this.saving.set(null);
    this.row.set(null);
  }

  private refusedIn({ key, source, column }: EditedRow): readonly CellChange[] {
    const cells = this.cells.of(key, source);
    return cells.filter((cell) => cell.state === 'refused' && (column ?? cell.column) === cell.column);
  }
}

function toTyped(cells: readonly CellChange[]): Typed {
  return Object.fromEntries(cells.map(({ column, value }) => [column, value]));
}
