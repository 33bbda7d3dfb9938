import type { Signal } from '@angular/core';
import { wait } from '../../../app/base/helpers/wait';
import { type GridEvent, type GridEventName, isCanceled } from './grid-event';
import type { GridSettings } from './grid-settings';
import { editsOf, type GridData, writeFields } from './grid-source';

/** The parts of the grid that saving uses. */
export interface SavedGrid {
  readonly settings: Signal<GridSettings>;
  keyOf(item: unknown): unknown;
  tell(name: GridEventName, event?: Record<string, unknown>): GridEvent;
  refresh(): void;
  renew(): void;
}

/** Reloads the list, and tells the host that the change is stored. */
type Finish = () => void;

/** A change of a row that is being checked and stored. */
interface Turn {
  /** Resolves when the next change of the row may start. */
  readonly end: Promise<unknown>;
  /** Whether the next change has started, or this one was given up. */
  isOver: boolean;
}

/** Sends changes to the host. Fails with the host's reason if it refuses one. */
export class GridSaving {
  /** The last change of each row. */
  private readonly turns = new Map<unknown, Turn>();

  constructor(private readonly grid: SavedGrid) {}

  async insert(data: object, typed: object, source?: GridData): Promise<Finish> {
    const change = { type: 'insert', data };
    const edits = this.editsFor(source);
    writeFields(data, typed);
    return this.inTurn(data, async (turn) => {
      await this.validate({ newData: data });
      await this.ask('rowInserting', { data }, change);
      await hand(turn, () => edits.insert(data));
      return this.toFinish('rowInserted', { data, key: this.grid.keyOf(data) }, change);
    });
  }

  async update(key: unknown, data: object, changes: object, source?: GridData): Promise<Finish> {
    const change = { type: 'update', key, data: changes };
    const edits = this.editsFor(source);
    const record = { key, oldData: data, newData: changes };
    return this.inTurn(key, async (turn) => {
      await this.validate(record);
      await this.ask('rowUpdating', record, change);
      const updated = await hand(turn, () => edits.update(key, changes, data));
      return this.toFinish('rowUpdated', { key, data: updated }, change);
    });
  }

  async remove(key: unknown, data: unknown, source?: GridData, before?: ReadonlySet<unknown>): Promise<Finish> {
    const change = { type: 'remove', key };
    const edits = this.editsFor(source, before);
    return this.inTurn(key, async (turn) => {
      await this.ask('rowRemoving', { key, data }, change);
      await hand(turn, () => edits.remove(key, data));
      return this.toFinish('rowRemoved', { key, data }, change);
    });
  }

  /** Gives up the row's last change, so that the next one needn't wait for its answer. */
  letGo(key: unknown): void {
    const turn = this.turns.get(key);
    if (turn) turn.isOver = true;
    this.turns.delete(key);
  }

  /** Where to send a change that begins now: to the functions that loaded the row, or to the list. */
  private editsFor(source?: GridData, before?: ReadonlySet<unknown>): ReturnType<typeof editsOf> {
    const { dataSource, keyExpr } = this.grid.settings();
    return editsOf(source ?? dataSource, keyExpr ?? '', () => this.grid.settings().dataSource, before);
  }

  /** Runs the changes of a row one after another. Each waits for the one before, but no longer than half a minute. */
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

  /** Lets the host prevent an action. Fails without a text then, because the host gives its own reason. */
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

/** Stores a change, unless the row's next change has started while this one was still being checked. */
async function hand<T>({ isOver }: Turn, store: () => T): Promise<Awaited<T>> {
  if (isOver) throw new Error('Its check took too long');
  try {
    return await store();
  } catch (failure) {
    throw new Error(reasonOf(failure), { cause: failure });
  }
}

/** The reason in a host's refusal, which may be anything. */
function reasonOf(failure: unknown): string {
  const reason = (failure as { message?: unknown } | null | undefined)?.message ?? failure;
  return typeof reason === 'string' && reason ? reason : 'No reason was given';
}
