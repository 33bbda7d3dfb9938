import { computed, linkedSignal } from '@angular/core';

/** What was typed into a cell that has been left since. */
export interface CellChange {
  /** Of its row. */
  readonly key: unknown;
  /** The functions that brought the row; null for a list. With others the same key is another row. */
  readonly source: unknown;
  readonly column: string;
  readonly value: unknown;
  readonly state: 'unsaved' | 'refused' | 'stored';
  /** Why it was refused, if anybody has said so. */
  readonly reason?: string;
}

/** New values by their columns. */
export type Typed = Readonly<Record<string, unknown>>;

/**
 * What was typed into cells and isn't in the list yet, by row and column: the row may be anywhere by now. A text is unsaved
 * while it is on its way. A refused one stays until it is mended or given up, a stored one until a list comes that was asked
 * for after that.
 */
export class CellChanges {
  private readonly all = linkedSignal<readonly unknown[], readonly CellChange[]>({
    source: () => this.list(),
    computation: (_, previous) => previous?.value.filter(({ state }) => state !== 'stored') ?? [],
  });
  readonly refused = computed(() => this.all().filter(({ state }) => state === 'refused'));

  /** Each answer of the source is a new list. */
  constructor(
    private readonly list: () => readonly unknown[],
    private readonly source: () => unknown = () => null,
  ) {}

  of(key: unknown, source = this.source()): readonly CellChange[] {
    return this.all().filter((change) => change.key === key && change.source === source);
  }

  /** Takes the place of what was typed into the same cells before. */
  put(key: unknown, typed: Typed, state: CellChange['state'], source = this.source()): readonly CellChange[] {
    const changes = Object.entries(typed).map(([column, value]) => ({ key, source, column, value, state }));
    this.forget(this.of(key, source).filter(({ column }) => column in typed));
    this.all.update((all) => [...all, ...changes]);
    return changes;
  }

  /**
   * For a cell that was left. `arrival` comes when the host has stored the text, and brings what asks for the list anew. The
   * text counts as stored before that: the very next list may hold it.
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

  /** Unless something else was typed there since. */
  private mark(changes: readonly CellChange[], news: Partial<CellChange>): void {
    this.all.update((all) => all.map((change) => (changes.includes(change) ? { ...change, ...news } : change)));
  }
}
