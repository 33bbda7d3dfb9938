/*
 * Keeps only the keys of rows that differ from the `autoExpandAll` default, so a key in the set is
 * open where rows start closed, and closed where they start open.
 */
import { type Signal, signal } from '@angular/core';
import type { GridSettings } from './grid-settings';

/** Keeps which rows have their details open. */
export class GridDetails {
  private readonly toggled = signal<ReadonlySet<unknown>>(new Set());

  constructor(private readonly settings: Signal<GridSettings>) {}

  isOpen(key: unknown): boolean {
    return this.toggled().has(key) !== (this.settings().masterDetail?.autoExpandAll ?? false);
  }

  toggle(key: unknown): void {
    // A new set each time, because a signal doesn't notice changes inside the old one.
    this.toggled.update((keys) =>
      keys.has(key) ? new Set([...keys].filter((one) => one !== key)) : new Set([...keys, key]),
    );
  }
}
