/** An entry in the menu of a row. */
export interface GridRowAction {
  readonly key: string;
  readonly text: string;
  readonly disabled?: (row: unknown, isEditing: boolean) => boolean;
  readonly visible?: (row: unknown, isEditing: boolean) => boolean;
  readonly onActionButtonClick: (row: unknown) => void;
}
