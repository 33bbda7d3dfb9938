import type { CellChange } from './cell-changes';
import type { GridColumn } from './grid-column';
import type { Grid } from './grid';

/** What a template of the host's gets of the cell that it fills. */
export interface GridCell {
  readonly component: Grid;
  readonly column: GridColumn;
  readonly key: unknown;
  readonly data: object;
  /** With what was typed into the cell, although the row's data may not know it yet. */
  readonly value: unknown;
  readonly text: string;
  /** Where the row stands now. Its key still finds it after the next sorting. */
  readonly rowIndex: number;
  /** Where the value was typed, and isn't in the list yet. */
  readonly change: CellChange | undefined;
}
