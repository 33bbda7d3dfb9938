import type { CellChange } from './cell-changes';
import type { Grid } from './grid';
import type { GridColumn } from './grid-column';

/** A cell, as the host's templates get it. */
export interface GridCell {
  readonly component: Grid;
  readonly column: GridColumn;
  readonly key: unknown;
  readonly data: object;
  /** The typed value if there is one, which `data` may not have yet. */
  readonly value: unknown;
  readonly text: string;
  /** Changes when the rows are sorted again; `key` doesn't. */
  readonly rowIndex: number;
  /** A typed value that isn't in the list yet. */
  readonly change: CellChange | undefined;
}
