import type { Signal } from '@angular/core';
import { wait } from '../../../base/helpers/wait';
import { type GridEvent, type GridEventName, isCanceled } from './grid-event';
import type { GridSettings } from './grid-settings';
import { editsOf, type GridData, writeFields } from './grid-source';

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

/** A change of a row that is being checked and stored. */
interface Turn {
  /** When the next change of the row may go. */
  readonly end: Promise<unknown>;
  /** The next one has gone, or somebody has given this one up. */
  isOver: boolean;
}

/** The way of a change to the host, who may refuse it: then it fails with the reason. */
export class GridSaving {
  /** The last change of each row. */
  private readonly turns = new Map<unknown, Turn>();

  constructor(private readonly grid: SavedGrid) {}

  async insert(data: object, typed: object, source?: GridData): Promise<Finish> {
    const [{ insert }, change] = [this.editsFor(source), { type: 'insert', data }];
    writeFields(data, typed);
    return this.inTurn(data, async (turn) => {
      await this.validate({ newData: data });
      await this.ask('rowInserting', { data }, change);
      await hand(turn, () => insert(data));
      return this.toFinish('rowInserted', { data, key: this.grid.keyOf(data) }, change);
    });
  }

  async update(key: unknown, data: object, changes: object, source?: GridData): Promise<Finish> {
    const [{ update }, change] = [this.editsFor(source), { type: 'update', key, data: changes }];
    const record = { key, oldData: data, newData: changes };
    return this.inTurn(key, async (turn) => {
      await this.validate(record);
      await this.ask('rowUpdating', record, change);
      const updated = await hand(turn, () => update(key, changes, data));
      return this.toFinish('rowUpdated', { key, data: updated }, change);
    });
  }

  async remove(key: unknown, data: unknown, source?: GridData): Promise<Finish> {
    const [{ remove }, change] = [this.editsFor(source), { type: 'remove', key }];
    return this.inTurn(key, async (turn) => {
      await this.ask('rowRemoving', { key, data }, change);
      await hand(turn, () => remove(key));
      return this.toFinish('rowRemoved', { key, data }, change);
    });
  }

  /** Keeps nothing waiting any longer for an answer that may never come. */
  letGo(key: unknown): void {
    const turn = this.turns.get(key);
    if (turn) turn.isOver = true;
    this.turns.delete(key);
  }

  /** `source` holds the functions that the row came from; without them it is in the list that the host has set last. */
  private editsFor(source?: GridData): ReturnType<typeof editsOf> {
    const { dataSource, keyExpr } = this.grid.settings();
    return editsOf(source ?? dataSource, keyExpr ?? '');
  }

  /** Changes of one row go one after another. One without an answer holds up the next for half a minute at most. */
  private inTurn<T>(key: unknown, run: (turn: Turn) => Promise<T>): Promise<T> {
    const before = this.turns.get(key);
    const start = Promise.resolve(before?.end);
    const answer = start.then(() => {
      if (before) before.isOver = true;
      return run(turn);
    });
    const end = start.then(() => Promise.race([Promise.allSettled([answer]), wait(30_000)]));
    const turn: Turn = { end, isOver: false };
    this.turns.set(key, turn);
    return answer;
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

  private toFinish(name: GridEventName, record: object, change: { type: string }): Finish {
    return () => {
      if (change.type === 'update') this.grid.renew();
      else this.grid.refresh();
      this.grid.tell(name, { ...record });
      this.grid.tell('saved', { changes: [change] });
    };
  }
}

/** Stores a change, unless a later one of its row has gone while this one was checked. */
async function hand<T>({ isOver }: Turn, store: () => T): Promise<Awaited<T>> {
  if (isOver) throw new Error('Its check took too long');
  try {
    return await store();
  } catch (failure) {
    throw new Error(reasonOf(failure), { cause: failure });
  }
}

/** Hosts refuse with errors, texts, answers of their services, and without a word. */
function reasonOf(failure: unknown): string {
  const reason = (failure as { message?: unknown } | null | undefined)?.message ?? failure;
  return typeof reason === 'string' && reason ? reason : 'No reason was given';
}
