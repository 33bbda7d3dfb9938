import { signal } from '@angular/core';
import type { Typed } from './cell-changes';
import { columnId, type GridColumn, valueOf } from './grid-column';

/** The values in the fields of the open cell or row. */
export class OpenFields {
  /** Values typed since the fields were opened. */
  readonly typed = signal<Typed>({});
  /** Earlier changes of these cells, which the list may not have yet. */
  private readonly found = signal<Typed>({});
  /** Why typed texts are no valid values, by column. */
  private readonly refusals = new Map<string, string>();

  open(found: Typed): void {
    this.found.set(found);
    this.typed.set({});
    this.refusals.clear();
  }

  valueOf(column: GridColumn, data: unknown): unknown {
    const [id, values] = [columnId(column), { ...this.found(), ...this.typed() }];
    return id in values ? values[id] : valueOf(column, data);
  }

  write(column: GridColumn, value: unknown): void {
    this.typed.update((typed) => ({ ...typed, [columnId(column)]: value }));
  }

  refuse(column: GridColumn, problem: string): void {
    if (problem) this.refusals.set(columnId(column), problem);
    else this.refusals.delete(columnId(column));
  }

  firstRefusal(): string | undefined {
    return [...this.refusals.values()][0];
  }
}
