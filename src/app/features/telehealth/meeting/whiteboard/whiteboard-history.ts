import { BehaviorSubject } from 'rxjs';
import { type WhiteboardShape, WhiteboardShapeAction } from '../../visits/whiteboard-shape';
import type { WhiteboardShapeBase } from './shapes/whiteboard-shape-base';

interface Entry {
  readonly time: Date;
}
/** Shapes that were added or removed. `action` says which was done last: the next undo or redo reverses that. */
export interface ComingOrGoing extends Entry {
  action: typeof WhiteboardShapeAction.Add | typeof WhiteboardShapeAction.Remove;
  readonly shapes: readonly WhiteboardShapeBase[];
  /** How many shapes lay below the first one. */
  readonly index: number;
}
export interface Changed extends Entry {
  readonly action: typeof WhiteboardShapeAction.Update;
  readonly shapes: readonly WhiteboardShape[];
  /** The same shapes before the change. */
  readonly previousShapes: readonly WhiteboardShape[];
}
export type WhiteboardHistoryEntry = ComingOrGoing | Changed;

/** What the patient did on the open board, for undo and redo. */
export class WhiteboardHistory {
  readonly entries$ = new BehaviorSubject<readonly WhiteboardHistoryEntry[]>([]);
  /** How many of the entries aren't undone. */
  readonly step$ = new BehaviorSubject(0);

  record(entry: WhiteboardHistoryEntry): void {
    this.publish([...this.entries$.value.slice(0, this.step$.value), entry], this.step$.value + 1);
  }

  /** Returns the entry to undo. */
  back(): WhiteboardHistoryEntry | undefined {
    if (this.step$.value === 0) return undefined;
    this.step$.next(this.step$.value - 1);
    return this.entries$.value[this.step$.value];
  }

  /** Returns the entry to redo. */
  forward(): WhiteboardHistoryEntry | undefined {
    const entry = this.entries$.value[this.step$.value];
    if (entry) this.step$.next(this.step$.value + 1);
    return entry;
  }

  /** Drops a shape that somebody else has changed: undo must not overwrite their change. */
  forget(id: string): void {
    const others = <T extends { readonly id: string }>(shapes: readonly T[]) => shapes.filter((one) => one.id !== id);
    const without = (entry: WhiteboardHistoryEntry): WhiteboardHistoryEntry =>
      entry.action === WhiteboardShapeAction.Update
        ? { ...entry, shapes: others(entry.shapes), previousShapes: others(entry.previousShapes) }
        : { ...entry, shapes: others(entry.shapes) };
    const remaining = (entries: readonly WhiteboardHistoryEntry[]) =>
      entries.map(without).filter(({ shapes }) => shapes.length > 0);
    const entries = this.entries$.value;
    this.publish(remaining(entries), remaining(entries.slice(0, this.step$.value)).length);
  }

  clear(): void {
    this.publish([], 0);
  }

  private publish(entries: readonly WhiteboardHistoryEntry[], step: number): void {
    this.entries$.next(entries);
    this.step$.next(step);
  }
}
