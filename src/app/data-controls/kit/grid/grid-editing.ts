import { computed, type Signal, signal } from '@angular/core';
import { columnId, type GridColumn, valueOf } from './grid-column';
import { type GridEvent, type GridEventName, isCanceled } from './grid-event';
import type { GridSettings } from './grid-settings';
import { editsOf, writeFields } from './grid-source';

/** What editing needs of the grid that it happens in. */
interface EditedGrid {
  readonly settings: Signal<GridSettings>;
  readonly columns: Signal<readonly GridColumn[]>;
  keyOf(item: unknown): unknown;
  isListed(key: unknown): boolean;
  tell(name: GridEventName, event?: Record<string, unknown>): GridEvent;
  refresh(): void;
  deselect(key: unknown): void;
}

interface EditedRow {
  /** None yet for a new one. */
  readonly key: unknown;
  readonly data: object;
  readonly isNew: boolean;
  /** The one cell that is edited; null for the whole row. */
  readonly column: string | null;
}

/** One row or cell at a time: what is typed, what the host says to it, and where it goes. */
export class GridEditing {
  readonly row = signal<EditedRow | null>(null);
  /** Why the last change wasn't taken. */
  readonly problem = signal('');
  /** The key of the row that somebody is asked about. */
  readonly toDelete = signal<{ key: unknown; data: unknown } | null>(null);
  readonly newRow = computed(() => (this.row()?.isNew ? this.row() : null));
  private readonly changes = signal<Readonly<Record<string, unknown>>>({});
  /** What stands in a field and can't be a value, by column: until it is mended the row isn't saved. */
  private readonly refusals = new Map<string, string>();
  /** The row on its way, which stays as it is until then. It answers whether it arrived. */
  private readonly saving = signal<Promise<boolean> | null>(null);
  readonly isSaving = computed(() => this.saving() !== null);
  /** Who waits for a row to be saved may be overtaken by who asks later. */
  private lastAsked = 0;

  constructor(private readonly grid: EditedGrid) {}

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
    const changes = this.changes();
    return columnId(column) in changes ? changes[columnId(column)] : valueOf(column, this.row()?.data);
  }

  /** The whole row, or one cell of it. What was being edited before is saved first. */
  async start(key: unknown, data: object, column: GridColumn | null = null): Promise<void> {
    await this.openNext(async () => {
      if (await isCanceled(this.grid.tell('editingStart', { key, data, column }))) return null;
      return { key, data, isNew: false, column: column && columnId(column) };
    });
  }

  async addRow(): Promise<void> {
    await this.openNext(async () => {
      const event = this.grid.tell('insertingStart', { data: {} });
      await event['promise'];
      return { key: undefined, data: event.data as object, isNew: true, column: null };
    });
  }

  write(column: GridColumn, value: unknown): void {
    if (!this.isSaving()) this.changes.update((changes) => ({ ...changes, [columnId(column)]: value }));
  }

  refuse(column: GridColumn, problem: string): void {
    if (problem) this.refusals.set(columnId(column), problem);
    else this.refusals.delete(columnId(column));
  }

  cancel(): void {
    const row = this.row();
    if (!row || this.isSaving()) return;
    this.grid.tell('editCanceled', { key: row.key, data: row.data, changes: this.changes() });
    this.close();
  }

  /** Whether nothing is left to save. Who asks while a row is on its way waits for it. */
  async save(): Promise<boolean> {
    const row = this.row();
    if (row && !this.isSaving()) {
      const isChanged = row.isNew || Object.keys(this.changes()).length > 0 || this.refusals.size > 0;
      if (isChanged) this.saving.set(this.send(row, this.changes()));
      else this.close();
    }
    return this.saving() ?? true;
  }

  /** Asks first, if there are words for it. */
  async deleteRow(key: unknown, data: unknown): Promise<void> {
    if (this.grid.settings().editing.confirmDeleteMessage) this.toDelete.set({ key, data });
    else await this.remove(key, data);
  }

  async remove(key: unknown, data: unknown): Promise<void> {
    await this.saving();
    await this.attempt(async () => {
      const change = { type: 'remove', key };
      if (await this.isRefused('rowRemoving', { key, data }, change)) return false;
      await this.edits().remove(key);
      this.grid.deselect(key);
      this.finish('rowRemoved', { key, data }, change);
      return true;
    });
  }

  private async send(row: EditedRow, changes: object): Promise<boolean> {
    const [refusal] = this.refusals.values();
    const isDone = await this.attempt(async () => {
      if (refusal) throw new Error(refusal);
      return row.isNew ? this.insert(row, changes) : this.update(row, changes);
    });
    const isGone = !row.isNew && !this.grid.isListed(row.key);
    this.saving.set(null);
    if (isDone || isGone) this.close();
    if (!isDone && isGone) this.problem.set('This row is no longer in the list. Its last change was not saved.');
    return isDone || isGone;
  }

  private async insert(row: EditedRow, changes: object): Promise<boolean> {
    const { data } = row;
    writeFields(data, changes);
    const change = { type: 'insert', data };
    if (!(await this.isValid({ newData: data })) || (await this.isRefused('rowInserting', { data }, change)))
      return false;
    await this.edits().insert(data);
    this.finish('rowInserted', { data, key: this.grid.keyOf(data) }, change);
    return true;
  }

  private async update({ key, data }: EditedRow, changes: object): Promise<boolean> {
    const record = { key, oldData: data, newData: changes };
    const change = { type: 'update', key, data: changes };
    if (!(await this.isValid(record)) || (await this.isRefused('rowUpdating', record, change))) return false;
    await this.edits().update(key, changes);
    this.finish('rowUpdated', { key, data }, change);
    return true;
  }

  private edits() {
    const { dataSource, keyExpr } = this.grid.settings();
    return editsOf(dataSource, keyExpr ?? '');
  }

  private async isValid(record: Record<string, unknown>): Promise<boolean> {
    const answer = this.grid.tell('rowValidating', { ...record, isValid: true, errorText: '' });
    await answer['promise'];
    if (!answer['isValid']) this.problem.set((answer['errorText'] as string) || 'Please check this row');
    return Boolean(answer['isValid']);
  }

  private async isRefused(name: GridEventName, record: object, change: object): Promise<boolean> {
    if (await isCanceled(this.grid.tell('saving', { changes: [change] }))) return true;
    return isCanceled(this.grid.tell(name, { ...record }));
  }

  private finish(name: GridEventName, record: object, change: object): void {
    this.grid.refresh();
    this.grid.tell(name, { ...record });
    this.grid.tell('saved', { changes: [change] });
  }

  private async attempt(run: () => Promise<boolean>): Promise<boolean> {
    this.problem.set('');
    try {
      return await run();
    } catch (failure) {
      this.problem.set(failure instanceof Error ? failure.message : String(failure));
      return false;
    }
  }

  /** After what was being edited before. */
  private async openNext(prepare: () => Promise<EditedRow | null>): Promise<void> {
    const asked = ++this.lastAsked;
    if (!(await this.save()) || asked !== this.lastAsked) return;
    const row = await prepare();
    if (row && asked === this.lastAsked) this.row.set(row);
  }

  private close(): void {
    this.problem.set('');
    this.changes.set({});
    this.refusals.clear();
    this.row.set(null);
  }
}
