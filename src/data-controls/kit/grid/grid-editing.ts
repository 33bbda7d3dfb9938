import { computed, signal } from '@angular/core';
import { type CellChange, CellChanges, type Typed } from './cell-changes';
import { columnId, type GridColumn } from './grid-column';
import { isCanceled } from './grid-event';
import { GridSaving, type SavedGrid } from './grid-saving';
import { type GridSource, rowsIn, withFields } from './grid-source';
import { OpenFields } from './open-fields';

/** The parts of the grid that editing uses. */
interface EditedGrid extends SavedGrid {
  readonly source: () => { items(): readonly unknown[] };
  /** The host's functions that load the rows; null for a list. */
  readonly hostSource: () => GridSource | null;
  isListed(key: unknown): boolean;
  deselect(key: unknown): void;
}

interface EditedRow {
  /** Undefined for a new row. */
  readonly key: unknown;
  readonly data: object;
  /** The functions that loaded the row: the host may have set others since. */
  readonly source: GridSource | null;
  readonly isNew: boolean;
  /** The cell being edited; null if the whole row is. */
  readonly column: string | null;
}

/** Edits either one cell, which is sent to the host as soon as it is left, or one row, which is sent by "Save". */
export class GridEditing {
  readonly row = signal<EditedRow | null>(null);
  /** Why the open cell or row can't be closed, or why the last action failed. */
  readonly problem = signal('');
  /** The row to delete once the question is answered with yes, and the list's rows as they were when it was asked. */
  readonly toDelete = signal<{
    key: unknown;
    data: unknown;
    source: GridSource | null;
    before: ReadonlySet<unknown>;
  } | null>(null);
  readonly newRow = computed(() => (this.row()?.isNew ? this.row() : null));
  readonly fields = new OpenFields();
  readonly cells: CellChanges;
  private readonly host: GridSaving;
  /** Set while a whole row is being saved; its fields are locked then. Resolves with whether it was closed. */
  private readonly saving = signal<Promise<boolean> | null>(null);
  readonly isSaving = computed(() => this.saving() !== null);
  /** Counts requests to open something: only the latest goes on after a row has been saved. */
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

  /** The value of a column in the open row or cell, with what has been typed. */
  valueOf(column: GridColumn): unknown {
    return this.fields.valueOf(column, this.row()?.data);
  }

  /** Opens a row, or with `column` one cell. Closes what was open before. */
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

  /**
   * Closes what is open and discards typed and refused values. A row that is being saved may be stored all the same.
   */
  cancel(): void {
    const [row, isSaving] = [this.row(), this.isSaving()];
    if (!row) return;
    this.lastAsked++; // requests that wait for the row to be saved are dropped
    this.grid.tell('editCanceled', { key: row.key, data: row.data, changes: this.fields.typed() });
    this.cells.forget(this.refusedIn(row));
    this.close();
    if (!isSaving) return;
    this.host.letGo(row.key);
    this.problem.set('The change may not have been saved.');
    this.grid.refresh();
  }

  /** Saves what is open, on Enter or "Save". Refused values are sent again, even unchanged. */
  async save(): Promise<boolean> {
    const row = this.row();
    if (row) this.fields.typed.update((typed) => ({ ...toTyped(this.refusedIn(row)), ...typed }));
    return this.leave();
  }

  /** Closes what is open: a cell at once, a row once it is stored. Resolves with whether nothing is open any more. */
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

  /** Deletes a row, after a question if the host has set one. */
  async deleteRow(key: unknown, data: unknown): Promise<void> {
    const source = this.grid.hostSource();
    const { editing, dataSource } = this.grid.settings();
    if (editing.confirmDeleteMessage) this.toDelete.set({ key, data, source, before: rowsIn(dataSource) });
    else await this.remove(key, data, source);
  }

  async remove(
    key: unknown,
    data: unknown,
    source = this.grid.hostSource(),
    before?: ReadonlySet<unknown>,
  ): Promise<void> {
    this.problem.set('');
    try {
      const finish = await this.host.remove(key, data, source, before);
      this.cells.forget(this.cells.of(key, source));
      this.grid.deselect(key);
      finish();
    } catch (failure) {
      this.problem.set((failure as Error).message);
    }
  }

  /** Sends changes with the row's data, in which values stored since it was loaded are filled in. */
  private update({ key, data, source }: EditedRow, typed: Typed): ReturnType<GridSaving['update']> {
    const stored = this.cells.of(key, source).filter(({ state }) => state === 'stored');
    return this.host.update(key, source ? withFields(data, toTyped(stored)) : data, typed, source);
  }

  /** Saves a whole row. If it was given up meanwhile, the answer changes nothing here. */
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

  /** Keeps a row open with its problem, unless it is no longer in the list. */
  private keepOpen(row: EditedRow, problem: string): boolean {
    const isGone = !row.isNew && !this.grid.isListed(row.key);
    if (isGone) this.close();
    this.problem.set(isGone ? 'This row is no longer in the list. Its last change was not saved.' : problem);
    return isGone;
  }

  /** Closes what is open, then opens what `prepare` returns. */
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
