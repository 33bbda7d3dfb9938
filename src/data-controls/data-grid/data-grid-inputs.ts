/*
 * Declares the settings that a grid takes from its host, as signals for a subclass to inherit;
 * nothing here reads them or acts on them. Those made with `input` change only through the host's
 * binding. Those made with `model` can also be set from inside, which tells the host through an
 * output named after the field with `Change` added. A field that the host leaves unbound holds the
 * default given here, so a new default reaches those hosts too.
 */
import { Directive, input, model, type TemplateRef } from '@angular/core';
import type { GridColumn } from '../kit/grid/grid-column';
import type { MasterDetail, RowDragging } from '../kit/grid/grid-settings';
import type { GridData } from '../kit/grid/grid-source';
import type { Filter } from '../kit/query';
import type { GridRowAction } from './grid-row-action';

type Template = TemplateRef<unknown> | null;

/** A template that columns or the toolbar use by its name. */
export interface CustomTemplate {
  readonly name: string;
  readonly template: TemplateRef<unknown>;
}

/**
 * The decorator has no selector, so the class can't be used in a template by itself. It is still
 * needed: Angular lets a subclass inherit inputs and models only from a class that it has
 * compiled.
 */
@Directive()
export abstract class DataGridInputs {
  // ---------- data ----------
  readonly dataSource = input<GridData>();
  readonly keyExpr = input<string | null>(null);
  readonly columnsByFormat = input<readonly GridColumn[] | null>(null);
  readonly masterDetail = input<MasterDetail>();
  /**
   * Has three states: it is undefined while unbound, which a reader can tell from a host's
   * explicit `false`.
   */
  readonly isLoading = input<boolean>();
  /**
   * The boolean settings have no transform, so a host must bind them, as in
   * `[useLazyLoadingCells]="true"`. A bare attribute would pass text instead of `true`.
   */
  readonly useLazyLoadingCells = input(false);
  readonly isLoadingLazyData = input(false);
  readonly refreshOnLocalTimeZoneChanged = input(false);

  // ---------- look ----------
  readonly gridTitle = input<string | null>(null);
  readonly gridCountLabel = input('Count');
  readonly countColumnDataField = input('uid');
  readonly hoverStateEnabled = input(true);
  readonly showBorders = input(true);
  readonly rowAlternationColorEnabled = input(true);
  readonly wordWrapEnabled = input(false);
  readonly noDataText = input('No data found');
  readonly disabled = input(false);

  // ---------- columns ----------
  readonly columnAutoWidth = input(true);
  readonly columnHidingEnabled = input(false);
  /**
   * The choices are spelled out because the default alone would be inferred as `string`, and the
   * compiler would then accept any text.
   */
  readonly columnResizingMode = input<'widget' | 'nextColumn'>('widget');
  readonly allowColumnReordering = input(true);
  readonly columnChooserEnabled = model(false);

  // ---------- finding and ordering ----------
  readonly filterRowVisible = model(false);
  readonly filterPanelVisible = input(false);
  readonly headerFilterVisible = input(false);
  readonly filterSyncEnabled = input(true);
  /**
   * With `[(filterValue)]` the host also gets back a filter that is set from inside; null carries
   * no filter.
   */
  readonly filterValue = model<Filter | null>(null);
  readonly searchPanelVisible = model(false);
  readonly searchPanelPlaceholder = input('Search...');
  readonly searchPanelWidth = input(160);
  readonly groupingEnabled = model(false);
  readonly autoExpandAll = input(true);
  readonly sortingMode = input<'none' | 'single' | 'multiple'>('multiple');

  // ---------- pages and scrolling ----------
  readonly pagingEnabled = model(false);
  /** Text when it is set as an attribute. */
  readonly pageSize = input<number | string>();
  /**
   * A model, unlike the two rendering modes below: it can be set from inside, so its value may
   * differ from what the host first gave.
   */
  readonly scrollingMode = model<'standard' | 'virtual' | 'infinite'>('virtual');
  readonly rowRenderingMode = input<'standard' | 'virtual'>('virtual');
  readonly columnRenderingMode = input<'standard' | 'virtual'>('virtual');
  readonly preloadEnabled = input(false);
  readonly enableLoadPanel = input(true);
  readonly renderAsync = input(true);
  readonly repaintChangesOnly = input(true);

  // ---------- selection ----------
  readonly selectionMode = input<'none' | 'single' | 'multiple'>('single');
  readonly selectAllMode = input<'allPages' | 'page'>('allPages');
  readonly showCheckBoxesMode = input<'none' | 'onClick' | 'onLongTap' | 'always'>('onClick');
  /**
   * Needs a new array for each change. Signals compare by identity, so an array changed in place
   * would notify nobody.
   */
  readonly selectedRowKeys = model<readonly unknown[] | null>(null);

  // ---------- editing ----------
  readonly allowEdit = input(false);
  readonly allowAdd = input(false);
  readonly allowUpdate = input(false);
  readonly allowDelete = input(false);
  readonly gridEditingMode = input<'cell' | 'row'>('cell');
  readonly newRowPosition = input('viewportTop');
  readonly confirmDeleteTitle = input('');
  readonly confirmDeleteMessage = input('Are you sure you want to delete this record?');
  readonly deleteRow = input('Delete');
  readonly errorRowEnabled = input(true);
  /**
   * A host's object replaces this default whole. Nothing is merged, so `allowReordering: false`
   * doesn't carry over into it.
   */
  readonly rowDragging = input<RowDragging>({ allowReordering: false });

  // ---------- a menu for each row ----------
  readonly actions = input<readonly GridRowAction[] | null>(null);
  readonly useDxEditInActionsDropdown = input(false);
  readonly useDxDeleteInActionsDropdown = input(false);

  // ---------- toolbar ----------
  readonly showToolbar = input(true);
  readonly toolbarClearFiltersAndSearchVisible = input(false);
  readonly toolbarClearAllFiltersAndFormatVisible = input(false);
  readonly clearFiltersText = input('Clear Filters and Search');
  readonly toolbarResetFormatVisible = input(false);
  readonly toolbarRefreshDataVisible = input(false);
  readonly toolbarExtraOptionsVisible = input(false);
  readonly extraToolBarOptionTemplate = input<Template>(null);
  readonly centeredToolBarOptionTemplate = input<Template>(null);
  readonly finalToolBarOptionTemplate = input<Template>(null);
  /**
   * Empty rather than null by default, so it can be looped over without a check, unlike `actions`
   * and `columnsByFormat`.
   */
  readonly customTemplates = input<readonly CustomTemplate[]>([]);

  // ---------- export and storing ----------
  readonly exportEnabled = model(false);
  readonly exportFormat = input<'xlsx' | 'csv'>('xlsx');
  readonly stateStoreEnabled = input(false);
  readonly baseDxDataGridStateStorageKey = input<string | null>(null);

  readonly advancedMode = input(false);
}
