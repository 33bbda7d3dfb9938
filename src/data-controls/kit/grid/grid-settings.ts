/*
 * Describes the settings that the grid's parts read. These are types only, with every field
 * readonly, so a setting is changed by putting a new object in place of the old one.
 */
import type { TemplateRef } from '@angular/core';
import type { GridColumn } from './grid-column';
import type { GridData } from './grid-source';

/** The details below a row: a template of the host's, or its name. */
export interface MasterDetail {
  readonly enabled?: boolean;
  /**
   * A name is looked up in `templates` of the grid's settings; a template is used as it is.
   */
  readonly template?: string | TemplateRef<unknown>;
  readonly autoExpandAll?: boolean;
}

export interface RowDragging {
  readonly allowReordering?: boolean;
}

export interface GridSettings {
  /**
   * Saving changes a list in place, but calls the functions of a source instead.
   */
  readonly dataSource: GridData;
  /**
   * The field with a row's key. A change keeps the one that was set when it began.
   */
  readonly keyExpr: string | null;
  readonly columns: readonly GridColumn[] | null;
  readonly masterDetail: MasterDetail | null | undefined;
  readonly templates: Readonly<Record<string, TemplateRef<unknown>>>;
  readonly disabled: boolean;

  readonly pagingEnabled: boolean;
  readonly pageSize: number;
  /** How many rows are drawn beyond those in view. */
  readonly overscan: number;
  /** Whether only the columns in view are drawn. */
  readonly areColumnsVirtual: boolean;

  readonly filterRowVisible: boolean;
  readonly headerFilterVisible: boolean;
  readonly filterSyncEnabled: boolean;
  readonly groupingEnabled: boolean;
  readonly autoExpandAll: boolean;
  readonly sortingMode: 'none' | 'single' | 'multiple';
  readonly selectionMode: 'none' | 'single' | 'multiple';
  readonly selectAllMode: 'allPages' | 'page';
  readonly showCheckBoxesMode: 'none' | 'onClick' | 'onLongTap' | 'always';

  readonly columnAutoWidth: boolean;
  readonly columnHidingEnabled: boolean;
  readonly columnResizingMode: 'widget' | 'nextColumn';
  readonly hoverStateEnabled: boolean;
  readonly showBorders: boolean;
  readonly rowAlternationEnabled: boolean;
  readonly wordWrapEnabled: boolean;
  readonly allowRowReordering: boolean;
  readonly noDataText: string;
  /** Shows the number of rows below `column`, after the text `label`. */
  readonly count: { readonly column: string; readonly label: string };

  readonly editing: EditingSettings;
}

export interface EditingSettings {
  /**
   * With 'cell' a click opens a single cell, which is saved when the focus leaves it. With 'row' a
   * click opens nothing.
   */
  readonly mode: 'cell' | 'row';
  readonly allowUpdating: boolean;
  readonly allowAdding: boolean;
  readonly allowDeleting: boolean;
  /**
   * Any text with "bottom" or "last" in it, in capitals or not, puts the new row below; any other
   * puts it on top.
   */
  readonly newRowPosition: string;
  readonly deleteRow: string;
  readonly confirmDeleteTitle: string;
  readonly confirmDeleteMessage: string;
}
