/*
 * Connects a host page to a `Grid`, which does the actual work. Inputs are gathered in the
 * computed `settings`, which the `Grid` reads as a signal; its events come back through `reEmit`,
 * which sends them to the outputs. The component itself keeps the stored layout, the focus after
 * adding, the export and the answer to the delete question. Storing depends on an order:
 * `storedColumns` is null while a layout is loading, which holds back saving, and is set once the
 * loaded state is with the grid.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  type OnChanges,
  type OnInit,
  output,
  signal,
  type SimpleChanges,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { type Observable, type Subscription, take } from 'rxjs';
import { LocalTimeZone } from '../../app/core/language/local-time-zone';
import { ConfirmDialogComponent } from '../dialogs/confirm-dialog-component';
import { ButtonComponent } from '../kit/button-component';
import { isSameValue } from '../kit/editor/is-same-value';
import { SwitchPart } from '../kit/editor/kinds/switch-part';
import { TextBoxPart } from '../kit/editor/kinds/text-box-part';
import { focusField } from '../kit/focus-field';
import { ColumnChooserComponent } from '../kit/grid/column-chooser-component';
import { Grid } from '../kit/grid/grid';
import type { GridColumn } from '../kit/grid/grid-column';
import { type GridEvent, type GridEventName, isCanceled } from '../kit/grid/grid-event';
import { GridMenuComponent } from '../kit/grid/grid-menu-component';
import { GridPagerComponent } from '../kit/grid/grid-pager-component';
import { GridProblemsComponent } from '../kit/grid/grid-problems-component';
import type { GridSettings } from '../kit/grid/grid-settings';
import type { GridState } from '../kit/grid/grid-state';
import { GridTableComponent } from '../kit/grid/grid-table-component';
import { GroupPanelComponent } from '../kit/grid/group-panel-component';
import type { KitEvent } from '../kit/kit-event';
import { PopupDirective } from '../kit/popup-directive';
import { asText } from '../kit/read-field';
import { LoadingIndicatorComponent } from '../loading/loading-indicator-component';
import { DataGridInputs } from './data-grid-inputs';
import { exportDataGridToCsv, exportDataGridToExcel } from './export-data-grid';
import { GridActionsComponent } from './grid-actions-component';
import { GridStateService } from './grid-state-service';

/** A table that people can sort, search, filter, group, edit and export. */
@Component({
  selector: 'kpt-data-grid',
  imports: [
    ButtonComponent,
    ColumnChooserComponent,
    ConfirmDialogComponent,
    GridActionsComponent,
    GridMenuComponent,
    GridPagerComponent,
    GridProblemsComponent,
    GridTableComponent,
    GroupPanelComponent,
    IonSkeletonText,
    LoadingIndicatorComponent,
    NgTemplateOutlet,
    PopupDirective,
    SwitchPart,
    TextBoxPart,
  ],
  templateUrl: './data-grid-component.html',
  host: { class: 'kpt-data-grid', '[attr.inert]': 'disabled() || null', '(keydown)': 'keepEnter($event)' },
})
export class DataGridComponent extends DataGridInputs implements OnChanges, OnInit {
  /**
   * `reEmit` finds an output by the name of the event followed by `Event`: `exporting` goes to
   * `exportingEvent`. Renaming an output here cuts it off from its event.
   */
  readonly initializedDataGridEvent = output<GridEvent>();
  readonly rowClickEvent = output<GridEvent>();
  readonly cellClickEvent = output<GridEvent>();
  readonly selectionChangeEvent = output<GridEvent>();
  readonly rowPreparedEvent = output<GridEvent>();
  readonly cellPreparedEvent = output<GridEvent>();
  readonly rowInsertingEvent = output<GridEvent>();
  readonly rowInsertedEvent = output<GridEvent>();
  readonly rowUpdatingEvent = output<GridEvent>();
  readonly rowUpdatedEvent = output<GridEvent>();
  readonly rowRemovingEvent = output<GridEvent>();
  readonly rowRemovedEvent = output<GridEvent>();
  readonly rowValidatingEvent = output<GridEvent>();
  readonly editingStartEvent = output<GridEvent>();
  readonly editCanceledEvent = output<GridEvent>();
  readonly insertingStartEvent = output<GridEvent>();
  readonly contentReadyEvent = output<GridEvent>();
  readonly editorPreparingEvent = output<GridEvent>();
  readonly optionChangedEvent = output<GridEvent>();
  readonly keyDownEvent = output<GridEvent>();
  readonly savingEvent = output<GridEvent>();
  readonly savedEvent = output<GridEvent>();
  readonly exportingEvent = output<GridEvent>();
  readonly exportingEndEvent = output<GridEvent>();
  readonly rowExpandingEvent = output<GridEvent>();
  readonly rowExpandedEvent = output<GridEvent>();
  readonly reorderEvent = output<GridEvent>();
  /**
   * This output and the next carry no event object. They are emitted directly, after the grid has
   * been cleared or refreshed.
   */
  readonly clearFiltersEvent = output();
  readonly refreshDataEvent = output();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly table = viewChild.required(GridTableComponent);
  private readonly add = viewChild<ButtonComponent>('add');
  private readonly actionsTemplate = viewChild.required<TemplateRef<unknown>>('actionsTemplate');
  private readonly actionsEditTemplate = viewChild.required<TemplateRef<unknown>>('actionsEditTemplate');
  private readonly cellLoadingSkeleton = viewChild.required<TemplateRef<unknown>>('cellLoadingSkeleton');
  /** Compared by content: a host that sets equal columns again keeps the layout. */
  private readonly columns = computed(
    () => {
      const columns = this.columnsByFormat();
      return this.useLazyLoadingCells() && columns ? this.addLazyColumnsCellTemplate(columns) : columns;
    },
    { equal: isSameValue },
  );
  protected readonly titleTemplate = computed(
    () => this.customTemplates().find(({ name }) => name === 'toolbarTitle')?.template,
  );
  protected readonly areSwitchesOpen = signal(false);
  /** The columns whose stored layout has been loaded. */
  private readonly storedColumns = signal<readonly GridColumn[] | null>(null);
  protected readonly isExporting = signal(false);
  protected readonly exports = [
    { text: 'Export all data', run: () => void this.export() },
    { text: 'Export selected rows', run: () => void this.export(true) },
  ];
  protected readonly isChoosingColumns = signal(false);
  /**
   * A change of an input read here makes a new object, but `columns` stays the same one while its
   * content is equal. Among the templates later entries win, so the grid's own loading skeleton
   * replaces a host's template of that name. Row editing and deleting need `allowEdit` and their
   * own permission, and are off here when they are offered in the actions dropdown. `overscan` is
   * infinite for standard rendering, otherwise 30 with preloading and 10 without.
   */
  private readonly settings = computed<GridSettings>(() => ({
    dataSource: this.dataSource(),
    keyExpr: this.keyExpr(),
    columns: this.columns(),
    masterDetail: this.masterDetail(),
    templates: {
      ...Object.fromEntries(this.customTemplates().map(({ name, template }) => [name, template])),
      ...(this.actions() && {
        actionsTemplate: this.actionsTemplate(),
        actionsEditTemplate: this.actionsEditTemplate(),
      }),
      cellLoadingSkeleton: this.cellLoadingSkeleton(),
    },
    disabled: this.disabled(),
    pagingEnabled: this.pagingEnabled(),
    pageSize: Number(this.pageSize() ?? 20),
    overscan: this.rowRenderingMode() === 'standard' ? Infinity : this.preloadEnabled() ? 30 : 10,
    areColumnsVirtual: this.columnRenderingMode() === 'virtual',
    filterRowVisible: this.filterRowVisible(),
    filterSyncEnabled: this.filterSyncEnabled(),
    groupingEnabled: this.groupingEnabled(),
    columnAutoWidth: this.columnAutoWidth(),
    columnHidingEnabled: this.columnHidingEnabled(),
    columnResizingMode: this.columnResizingMode(),
    hoverStateEnabled: this.hoverStateEnabled(),
    showBorders: this.showBorders(),
    noDataText: this.noDataText(),
    autoExpandAll: this.autoExpandAll(),
    sortingMode: this.sortingMode(),
    headerFilterVisible: this.headerFilterVisible(),
    selectionMode: this.selectionMode(),
    selectAllMode: this.selectAllMode(),
    showCheckBoxesMode: this.showCheckBoxesMode(),
    rowAlternationEnabled: this.rowAlternationColorEnabled(),
    wordWrapEnabled: this.wordWrapEnabled(),
    allowRowReordering: this.rowDragging().allowReordering ?? false,
    count: { column: this.countColumnDataField(), label: this.gridCountLabel() },
    editing: {
      mode: this.gridEditingMode(),
      allowUpdating: this.allowEdit() && this.allowUpdate() && !this.useDxEditInActionsDropdown(),
      allowAdding: this.allowEdit() && this.allowAdd(),
      allowDeleting: this.allowEdit() && this.allowDelete() && !this.useDxDeleteInActionsDropdown(),
      newRowPosition: this.newRowPosition(),
      deleteRow: this.deleteRow(),
      confirmDeleteTitle: this.confirmDeleteTitle(),
      confirmDeleteMessage: this.confirmDeleteMessage(),
    },
  }));

  /**
   * The order of the fields matters: `settings` has to exist before this line, and
   * `toolbarContext` reads `grid` after it. The settings are passed unread, because they use
   * required view queries, which throw before the view has been created.
   */
  readonly grid: Grid = new Grid(this.settings, this, (name, event) => this.reEmit(name, event));

  /** Gives the host's toolbar buttons access to the grid. */
  protected readonly toolbarContext = { item: { component: this.grid } };
  private readonly gridStates = inject(GridStateService);

  constructor() {
    super();
    // Loads anew when the content of the columns changes or storing is switched on. The cleanup
    // drops a load that is still under way, so a late answer for earlier columns can't replace the
    // layout of the present ones.
    effect((onCleanup) => {
      const columns = this.columns();
      if (!this.stateStoreEnabled()) return;
      // Signals read while loading, such as the storage key, must not become reasons to run this
      // effect again.
      const loading = untracked(() => this.initializeStateStorage(columns));
      onCleanup(() => {
        loading.unsubscribe();
      });
    });
    // The effect sees just the present state; this remembers the one before, so that the focus
    // moves when a new row ends and not whenever there is none.
    let wasAdding = false;
    // Runs after rendering because the row has to be out of the page first: the browser then
    // reports `body` as the active element. If the focus is elsewhere by now, it stays there.
    afterRenderEffect(() => {
      const isAdding = this.grid.editing.newRow() !== null;
      const button = untracked(this.add);
      // Moves the focus to the "add" button when the new row, which had it, is gone.
      if (wasAdding && !isAdding && document.activeElement === document.body && button) void focusField(button.element);
      wasAdding = isAdding;
    });
    // The subject is static and outlives the grid, so the subscription must end with the
    // component. The input is read at each event, which lets a host switch this on or off later.
    LocalTimeZone.localTimeZoneChanged.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.refreshOnLocalTimeZoneChanged()) this.grid.refresh();
    });
    effect(() => {
      const [state, columns] = [this.grid.state(), this.storedColumns()];
      // Without this check the state of a grid that has just started would overwrite the stored
      // layout before it has been read.
      if (columns) void this.gridStates.saveGridState(state, this.baseDxDataGridStateStorageKey(), columns);
    });
  }

  /**
   * Settles inputs that depend on each other, after Angular has set them. A change to advanced
   * mode turns on four parts, even if the host has switched one off in the same pass; leaving the
   * mode turns none of them off.
   */
  ngOnChanges(changes: SimpleChanges<DataGridComponent>): void {
    if (changes.advancedMode?.currentValue) {
      for (const part of [
        this.filterRowVisible,
        this.columnChooserEnabled,
        this.exportEnabled,
        this.searchPanelVisible,
      ])
        part.set(true);
    }
    // Paging and other than standard scrolling exclude each other, and the one that changed wins.
    // If both change at once, scrolling does: anything but `standard` turns paging off.
    if (changes.scrollingMode && this.scrollingMode() !== 'standard') this.pagingEnabled.set(false);
    else if (changes.pagingEnabled && this.pagingEnabled()) this.scrollingMode.set('standard');
  }

  ngOnInit(): void {
    // Emitted here and not in the constructor, where the inputs have no values from the host yet.
    this.reEmit('initializedDataGrid');
  }

  /** Keeps Enter in the grid's fields from submitting a form around the grid. */
  protected keepEnter(event: KeyboardEvent): void {
    const { target: field } = event;
    // Other elements keep their Enter: it presses a button and starts a new line in a text area.
    if (event.key !== 'Enter' || !(field instanceof HTMLInputElement)) return;
    // A form inside the grid may still be submitted. For a field without a form, `contains(null)`
    // is false, so the default is prevented as well.
    if (!this.element.contains(field.form)) event.preventDefault();
  }

  /**
   * The host is told last, so its handler finds the filter cleared and the layout, if that is
   * wanted, already reset.
   */
  protected clearFiltersAndSearch(): void {
    this.grid.clearFilter();
    this.table().scrollToTop();
    if (this.toolbarClearAllFiltersAndFormatVisible()) this.grid.resetLayout();
    this.clearFiltersEvent.emit();
  }

  protected changeGrouping(isOn: boolean): void {
    // Writes to the input itself, from which `settings` passes the change on to the grid.
    this.groupingEnabled.set(isOn);
  }

  protected async answerDelete(isYes: boolean): Promise<void> {
    const row = this.grid.editing.toDelete();
    if (!row) return;
    // Cleared before the deletion is awaited, so the question is closed at once and a second
    // answer finds no row.
    this.grid.editing.toDelete.set(null);
    // The source comes from the row and not from the current input: the host may have set another
    // list since the question was asked, in which the same key is another row.
    if (isYes) await this.grid.editing.remove(row.key, row.data, row.source, row.before);
  }

  protected search({ value }: KitEvent): void {
    this.grid.searchByText(asText(value));
  }

  protected async export(selectedRowsOnly = false): Promise<void> {
    const format = this.exportFormat();
    const event = this.reEmit('exporting', { format, fileName: null, selectedRowsOnly });
    // The host's answer may come later, so it is awaited before anything is written.
    if (await isCanceled(event)) return;
    const run = format === 'csv' ? exportDataGridToCsv : exportDataGridToExcel;
    // The file name is read from the event at this point because a handler may have put one there;
    // it starts as null. Formats other than `csv` go to Excel.
    await run({ component: this.grid, fileName: event['fileName'] as string | null, selectedRowsOnly });
    this.reEmit('exportingEnd', { format });
  }

  /**
   * For people who ask for new data: unlike the refresh after a change of time zone, this also
   * tells the host.
   */
  protected refresh(): void {
    this.grid.refresh();
    this.refreshDataEvent.emit();
  }

  private getSavedState(columns: readonly GridColumn[] | null): Observable<GridState | null> {
    // Takes one answer and ends, so a later one can't overwrite what has been changed in the grid
    // since.
    return this.gridStates.getSavedGridState(this.baseDxDataGridStateStorageKey(), columns).pipe(take(1));
  }

  /** Loads the stored layout, and only then lets changes be stored. */
  private initializeStateStorage(columns: readonly GridColumn[] | null): Subscription {
    // Stops saving until the answer is there, also when an earlier layout had already been loaded.
    this.storedColumns.set(null);
    return this.getSavedState(columns).subscribe((state) => {
      this.grid.stored.set(state);
      // Set even if nothing was stored and the state is null; otherwise a first layout could never
      // be saved. Columns that are null keep saving off.
      this.storedColumns.set(columns);
    });
  }

  private addLazyColumnsCellTemplate(columns: readonly GridColumn[]): readonly GridColumn[] {
    // The column is spread last, so a `cellTemplate` of its own replaces the skeleton.
    return columns.map((column) => ({ cellTemplate: 'cellLoadingSkeleton', ...column }));
  }

  /**
   * Handlers run within `emit`, so the returned event already holds what they wrote into it at
   * once. `export` relies on this for canceling and for the file name, which is why the same
   * object must be emitted and returned.
   */
  private reEmit(name: GridEventName, more: Record<string, unknown> = {}): GridEvent {
    const event: GridEvent = { element: this.element, component: this.grid, ...more };
    this[`${name}Event`].emit(event);
    return event;
  }
}
