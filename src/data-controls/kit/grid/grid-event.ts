import type { KitEvent } from '../kit-event';

export type GridEventName =
  | 'initializedDataGrid'
  | 'rowClick'
  | 'cellClick'
  | 'selectionChange'
  | 'rowPrepared'
  | 'cellPrepared'
  | 'rowInserting'
  | 'rowInserted'
  | 'rowUpdating'
  | 'rowUpdated'
  | 'rowRemoving'
  | 'rowRemoved'
  | 'rowValidating'
  | 'editingStart'
  | 'editCanceled'
  | 'insertingStart'
  | 'contentReady'
  | 'editorPreparing'
  | 'optionChanged'
  | 'keyDown'
  | 'saving'
  | 'saved'
  | 'exporting'
  | 'exportingEnd'
  | 'rowExpanding'
  | 'rowExpanded'
  | 'reorder';

/** What the grid tells its host. Before an action, the host can change the record to prevent it. */
export interface GridEvent extends KitEvent {
  readonly key?: unknown;
  readonly data?: unknown;
  /** True, or a promise of it, prevents the action. */
  cancel?: boolean | Promise<boolean>;
  [more: string]: unknown;
}

export async function isCanceled({ cancel }: GridEvent): Promise<boolean> {
  return Boolean(await cancel);
}
