import { computed, linkedSignal } from '@angular/core';

/** A value that was typed into a cell. */
export interface CellChange {
  /** The row's key. */
  readonly key: unknown;
  /**
   * The host's functions that loaded the row, or null for a list. With other functions, the same key means another row.
   */
  readonly source: unknown;
  readonly column: string;
  readonly value: unknown;
  readonly state: 'unsaved' | 'refused' | 'stored';
  /** Why the host has refused the value, if it gave a reason. */
  readonly reason?: string;
}

/** New values by column. */
export type Typed = Readonly<Record<string, unknown>>;

/**
 * Values that were typed into cells and aren't in the list yet, by row and column. An "unsaved" value is on its way to
 * the host, a "refused" one stays until it is corrected or discarded, and a "stored" one until the list has been loaded
 * again.
 */
export class CellChanges {
  private readonly all = linkedSignal<readonly unknown[], readonly CellChange[]>({
    source: () => this.list(),
    computation: (_, previous) => previous?.value.filter(({ state }) => state !== 'stored') ?? [],
  });
  readonly refused = computed(() => this.all().filter(({ state }) => state === 'refused'));

  /** `list` returns a new array each time the rows are loaded. */
  constructor(
    private readonly list: () => readonly unknown[],
    private readonly source: () => unknown = () => null,
  ) {}

  of(key: unknown, source = this.source()): readonly CellChange[] {
    return this.all().filter((change) => change.key === key && change.source === source);
  }

  /** Adds typed values, in place of earlier ones for the same cells. */
  put(key: unknown, typed: Typed, state: CellChange['state'], source = this.source()): readonly CellChange[] {
    const changes = Object.entries(typed).map(([column, value]) => ({ key, source, column, value, state }));
    this.forget(this.of(key, source).filter(({ column }) => column in typed));
    this.all.update((all) => [...all, ...changes]);
    return changes;
  }

  /**
   * Follows values on their way to the host. `arrival` resolves when they are stored, with a function that reloads the
   * list. They are marked as stored before it runs, since the next list may hold them already.
   */
  async send(key: unknown, typed: Typed, arrival: Promise<() => void>, source = this.source()): Promise<void> {
    const changes = this.put(key, typed, 'unsaved', source);
    try {
      const finish = await arrival;
      this.mark(changes, { state: 'stored' });
      finish();
    } catch (failure) {
      this.mark(changes, { state: 'refused', reason: (failure as Error).message });
    }
  }

  forget(changes: readonly CellChange[]): void {
    this.all.update((all) => all.filter((change) => !changes.includes(change)));
  }

  /** Marks the changes that haven't been replaced by newer ones. */
  private mark(changes: readonly CellChange[], news: Partial<CellChange>): void {
    this.all.update((all) => all.map((change) => (changes.includes(change) ? { ...change, ...news } : change)));
  }
}
