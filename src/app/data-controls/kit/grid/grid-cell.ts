import type { GridColumn } from './grid-column';
import type { Grid } from './grid';

/** What a template of the host's gets of the cell that it fills. */
export interface GridCell {
  readonly component: Grid;
  readonly column: GridColumn;
  readonly key: unknown;
  readonly data: object;
  readonly value: unknown;
  readonly text: string;
  /** Where the row stands now. Its key still finds it after the next sorting. */
  readonly rowIndex: number;
}
