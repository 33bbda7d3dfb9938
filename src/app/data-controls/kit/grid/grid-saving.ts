import type { Signal } from '@angular/core';
import { type GridEvent, type GridEventName, isCanceled } from './grid-event';
import type { GridSettings } from './grid-settings';
import { editsOf, writeFields } from './grid-source';

/** What saving needs of the grid that it happens in. */
export interface SavedGrid {
  readonly settings: Signal<GridSettings>;
  keyOf(item: unknown): unknown;
  tell(name: GridEventName, event?: Record<string, unknown>): GridEvent;
  refresh(): void;
  renew(): void;
}

/** Loads the list anew, and tells the host that the change is there. */
type Finish = () => void;

/** The way of a change to the host, who may refuse it: then it fails with the reason. */
export class GridSaving {
  /** What was handed over last, by row. */
  private readonly turns = new Map<unknown, Promise<unknown>>();

  constructor(private readonly grid: SavedGrid) {}

  async insert(data: object, typed: object): Promise<Finish> {
    writeFields(data, typed);
    const change = { type: 'insert', data };
    await this.validate({ newData: data });
    await this.ask('rowInserting', { data }, change);
    await this.hand(data, ({ insert }) => insert(data));
    return this.toFinish('rowInserted', { data, key: this.grid.keyOf(data) }, change);
  }

  async update(key: unknown, data: object, changes: object): Promise<Finish> {
    const record = { key, oldData: data, newData: changes };
    const change = { type: 'update', key, data: changes };
    await this.validate(record);
    await this.ask('rowUpdating', record, change);
    await this.hand(key, ({ update }) => update(key, changes));
    return this.toFinish('rowUpdated', { key, data }, change);
  }

  async remove(key: unknown, data: unknown): Promise<Finish> {
    const change = { type: 'remove', key };
    await this.ask('rowRemoving', { key, data }, change);
    await this.hand(key, ({ remove }) => remove(key));
    return this.toFinish('rowRemoved', { key, data }, change);
  }

  /** An answer that may never come keeps nothing waiting any longer. */
  letGo(key: unknown): void {
    this.turns.delete(key);
  }

  private async validate(record: Record<string, unknown>): Promise<void> {
    const answer = this.grid.tell('rowValidating', { ...record, isValid: true, errorText: '' });
    await answer['promise'];
    if (!answer['isValid']) throw new Error((answer['errorText'] as string) || 'Please check this row');
  }

  /** A host that cancels something says itself why. */
  private async ask(name: GridEventName, record: object, change: object): Promise<void> {
    const events = [() => this.grid.tell('saving', { changes: [change] }), () => this.grid.tell(name, { ...record })];
    for (const tell of events) if (await isCanceled(tell())) throw new Error('');
  }

  /** Changes of one row go one after another, and to the list that was there when they were made. */
  private async hand(key: unknown, run: (edits: ReturnType<typeof editsOf>) => unknown): Promise<void> {
    const { dataSource, keyExpr } = this.grid.settings();
    const send = async () => {
      await run(editsOf(dataSource, keyExpr ?? ''));
    };
    const turn = (this.turns.get(key) ?? Promise.resolve()).then(send, send);
    this.turns.set(key, turn);
    try {
      await turn;
    } catch (failure) {
      throw new Error(reasonOf(failure), { cause: failure });
    }
  }

  private toFinish(name: GridEventName, record: object, change: { type: string }): Finish {
    return () => {
      if (change.type === 'update') this.grid.renew();
      else this.grid.refresh();
      this.grid.tell(name, { ...record });
      this.grid.tell('saved', { changes: [change] });
    };
  }
}

/** Hosts refuse with errors, texts, answers of their services, and without a word. */
function reasonOf(failure: unknown): string {
  const reason = (failure as { message?: unknown } | null | undefined)?.message ?? failure;
  return typeof reason === 'string' && reason ? reason : 'No reason was given';
}
