/*
 * Holds the state of one data grid as signals and turns it into queries for a `DataSource`.
 * Settings, the stored layout and the state shared with the host give columns, filters, sorting
 * and page, and these make up `query`. An effect hands the query to the source, whose items go
 * through the table for grouping and expanding into `rows`. Actions mostly end in `change`, which
 * sets a signal and tells the host. A `Grid` must be created in an injection context, because its
 * fields and constructor set up effects and the table.
 */
import { computed, effect, linkedSignal, type Signal, signal, untracked, type WritableSignal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import {
  columnGroupingFeature,
  createExpandedRowModel,
  createGroupedRowModel,
  type ExpandedState,
  injectTable,
  type Row,
  rowExpandingFeature,
  rowSortingFeature,
  tableFeatures,
  type Updater,
} from '@tanstack/angular-table';
import { filter, firstValueFrom } from 'rxjs';
import { DataSource } from '../data-source';
import { isSameValue } from '../editor/is-same-value';
import type { Condition, Filter, Query, Sort } from '../query';
import { readField } from '../read-field';
import { columnId, completeColumns, type GridColumn, hasValues, valueOf } from './grid-column';
import { GridDetails } from './grid-details';
import { GridEditing } from './grid-editing';
import { type GridEvent, type GridEventName, isCanceled } from './grid-event';
import {
  describeFilter,
  type FilterPlace,
  isFilterOf,
  joinFilters,
  ownFilters,
  splitFilter,
  textField,
  toLocalFilter,
  valueField,
} from './grid-filters';
import type { GridSettings } from './grid-settings';
import { type GridData, isHostSource, storeOf } from './grid-source';
import { arrangeColumns, type GridState, layoutOf } from './grid-state';

/**
 * Sorting has no row model here: the table keeps the sorting state and its toggle handlers, while
 * the order of the items comes from the source.
 */
const features = tableFeatures({
  columnGroupingFeature,
  groupedRowModel: createGroupedRowModel(),
  rowExpandingFeature,
  expandedRowModel: createExpandedRowModel(),
  rowSortingFeature,
});
export type GridRow = Row<typeof features, object>;
/** State that a host can also read and set. */
export interface SharedState {
  /**
   * Null counts as an empty selection.
   */
  readonly selectedRowKeys: WritableSignal<readonly unknown[] | null>;
  readonly filterValue: WritableSignal<Filter | null>;
}
/**
 * What the column definitions depend on; comparing it with the previous one decides whether they
 * are worked out again.
 */
interface ColumnSource {
  readonly columns: readonly GridColumn[] | null;
  readonly data: GridData;
  readonly items: readonly unknown[];
}
/**
 * Gives back the event, so that `toggle` can wait to see whether the host has canceled it.
 */
type Tell = (name: GridEventName, event?: Record<string, unknown>) => GridEvent;

/** The state and actions of one grid. Each event gives it to the host as `component`. */
export class Grid {
  readonly searchText = signal('');
  /** Keeps the number that a person has chosen while other settings change. */
  readonly pageSize = linkedSignal(computed(() => this.settings().pageSize));
  /** The stored layout; null until it has loaded. */
  readonly stored = signal<GridState | null>(null);

  private readonly key = computed(() => this.settings().keyExpr ?? '');
  private readonly data = computed(() => this.settings().dataSource);
  /**
   * Decides the form of a query: a host that loads pages gets column ids and the plain filter,
   * everything else gets local field names.
   */
  private readonly isRemote = computed(() => this.settings().pagingEnabled && isHostSource(this.data()));
  /**
   * Data, key and paging are read one by one, so that an unrelated setting doesn't lead to a new
   * store and, through `source`, to a new load.
   */
  private readonly store = computed(() => storeOf(this.data(), this.key(), this.settings().pagingEnabled));
  readonly source = computed(() => new DataSource(this.store()));

  /**
   * The host's columns, with missing details taken from the first items. Done once, because people may have rearranged
   * the columns since.
   */
  private readonly definitions = linkedSignal<ColumnSource, readonly GridColumn[]>({
    source: () => ({ columns: this.settings().columns, data: this.data(), items: this.source().items() }),
    computation: ({ columns, data, items }, previous) => {
      // The host's columns must be the same array. If it gives none, the data must be the same
      // too. On the first run `previous` is undefined, which equals neither null nor an array.
      const isSame = previous?.source.columns === columns && (columns !== null || previous.source.data === data);
      // A column without a `dataType` keeps this open: after an empty first answer, the columns
      // are completed again when items arrive.
      const isKnown = isSame && previous.value.length > 0 && previous.value.every(({ dataType }) => dataType);
      // Items change with each load, but a result with equal content doesn't count as a change.
      // Otherwise `columns` would start anew and lose widths, order and sorting.
      return isKnown ? previous.value : completeColumns(columns, items);
    },
    equal: isSameValue,
  });
  /** All columns in their order, also hidden and grouped ones. */
  readonly columns = linkedSignal<readonly GridColumn[]>(() =>
    arrangeColumns(this.definitions(), this.stored()?.columns ?? []),
  );
  /**
   * Grouped columns are left out because their order goes into the query's `group`. A missing
   * `sortIndex` counts as 0, and equal ones keep the order of the columns.
   */
  readonly sorting = computed(() =>
    this.columns()
      .filter(({ sortOrder, groupIndex }) => sortOrder && !isNumber(groupIndex))
      .sort((a, b) => (a.sortIndex ?? 0) - (b.sortIndex ?? 0)),
  );
  /**
   * Tests for a number, since 0 is the first level. With grouping switched off the list is empty,
   * so these columns appear among the visible ones although they keep their `groupIndex`.
   */
  readonly groups = computed(() => {
    const grouped = this.columns().filter(({ groupIndex }) => isNumber(groupIndex));
    return this.settings().groupingEnabled ? grouped.sort((a, b) => (a.groupIndex ?? 0) - (b.groupIndex ?? 0)) : [];
  });
  /**
   * `includes` compares objects, which works because `groups` holds the very objects of
   * `columns()`.
   */
  readonly visibleColumns = computed(() =>
    this.columns().filter((column) => column.visible !== false && !this.groups().includes(column)),
  );

  /** Whether some columns don't fit into the page. */
  readonly hasMissingColumns = signal(false);
  /** The narrow columns in front of each row. */
  readonly tools = computed(() => {
    // The order of this list is fixed: drag, select, details. Missing columns bring in `details`
    // even if the host has set no `masterDetail`.
    const { allowRowReordering, masterDetail, selectionMode, showCheckBoxesMode } = this.settings();
    return [
      ...(allowRowReordering ? ['drag'] : []),
      ...(selectionMode === 'multiple' && showCheckBoxesMode !== 'none' ? ['select'] : []),
      ...((masterDetail && masterDetail.enabled !== false) || this.hasMissingColumns() ? ['details'] : []),
    ];
  });
  /**
   * Updating counts here in `row` mode alone; in other modes the commands appear when deleting is
   * allowed or while a whole row is edited.
   */
  readonly hasCommands = computed(() => {
    const { mode, allowDeleting, allowUpdating } = this.settings().editing;
    const isRowEdited = this.editing.row()?.column === null; // a new row, or one opened from its menu
    return allowDeleting || isRowEdited || (allowUpdating && mode === 'row');
  });
  readonly draggedRow = signal<GridRow | null>(null);
  /**
   * The id of the column being dragged; the group panel reads it during the drag and on the drop.
   */
  readonly draggedColumn = signal<string | null>(null);

  /** The filters typed in the grid, if the host wants to keep them apart from `filterValue`. */
  private readonly ownFilter = signal<Filter | null>(null);
  /**
   * The value is itself a signal, so that reading and writing go to the same place:
   * `this.filter()()` reads the filter and `this.filter().set(…)` writes it.
   */
  private readonly filter = computed(() =>
    this.settings().filterSyncEnabled ? this.shared.filterValue : this.ownFilter,
  );
  readonly filters = computed(() => splitFilter(this.filter()()));
  private readonly allFilters = computed(
    () => {
      // Synced filters are already in `filters`, so the host's are added only when the two are
      // kept apart; otherwise they would count twice.
      const hosts = this.settings().filterSyncEnabled ? [] : splitFilter(this.shared.filterValue());
      return [...hosts, ...this.filters()];
    },
    { equal: isSameValue },
  );

  /** The host's functions, or null for a list. New functions lead back to the first page, a new list doesn't. */
  readonly hostSource = computed(() => {
    const data = this.data();
    return isHostSource(data) ? data : null;
  });
  /**
   * The source is a new array at each run, so a change of one entry leads back to page 0: on page
   * 3, choosing another page size or typing a search shows the first page.
   */
  readonly pageIndex = linkedSignal({
    source: () => [this.allFilters(), this.searchText(), this.pageSize(), this.hostSource()],
    computation: () => 0,
  });
  /**
   * 101 items at 20 a page make 6 pages. No items still make one page, which keeps the range in
   * `setPage` valid.
   */
  readonly pageCount = computed(() => Math.max(1, Math.ceil(this.source().totalCount() / this.pageSize())));

  /** Compared by content, so that other changes of the columns don't repeat a query. */
  readonly query = computed<Query>(() => this.toQuery(), { equal: isSameValue });

  /**
   * Compared by content, so that changing a width, for example, doesn't close the groups a person
   * has opened.
   */
  private readonly grouping = computed(() => this.groups().map(columnId), { equal: isSameValue });
  private readonly areAllOpen = computed(() => this.settings().autoExpandAll);
  /**
   * Starts anew when the grouped columns or `autoExpandAll` change. `true` means that everything
   * is open, an empty object that nothing is.
   */
  private readonly expanded = linkedSignal<readonly unknown[], ExpandedState>({
    source: () => [this.grouping(), this.areAllOpen()],
    computation: () => (untracked(this.areAllOpen) ? true : {}),
  });
  /**
   * Built from the definitions and not from `columns`, so that moving, sorting or resizing a
   * column leaves the table's own columns alone.
   */
  private readonly tableColumns = computed(() =>
    this.definitions().map((column) => ({
      id: columnId(column),
      accessorFn: (item: object) => valueOf(column, item),
    })),
  );
  /**
   * The table holds no state of its own for these three: it reads them from the signals, and the
   * handlers below write changes back.
   */
  readonly table = injectTable<typeof features, object>(() => ({
    features,
    columns: this.tableColumns(),
    data: this.source().items() as object[],
    // An item whose key is null or undefined gets an id by the object itself.
    getRowId: (item) => this.idOf(this.keyOf(item) ?? item),
    state: {
      expanded: this.expanded(),
      grouping: [...this.grouping()],
      sorting: this.sorting().map((column) => ({ id: columnId(column), desc: column.sortOrder === 'desc' })),
    },
    manualSorting: true,
    manualPagination: true,
    autoResetExpanded: false,
    sortDescFirst: false,
    enableMultiSort: this.settings().sortingMode === 'multiple',
    onExpandedChange: (change) => {
      this.expanded.update((old) => update(change, old));
    },
    // Writes the table's sorting into the columns, where it is kept. Sorting by b descending and
    // then a gives b `desc` with index 0 and a `asc` with index 1.
    onSortingChange: (change) => {
      const sorting = update(change, this.table.atoms.sorting.get());
      this.patchColumns((column) => {
        const index = sorting.findIndex(({ id }) => id === columnId(column));
        // A grouped column isn't in the table's sorting, so without this line each sort would
        // clear the direction of its group.
        if (isNumber(column.groupIndex)) return {};
        return index < 0
          ? { sortOrder: null, sortIndex: null }
          : { sortOrder: sorting[index]?.desc ? 'desc' : 'asc', sortIndex: index };
      });
    },
  }));
  /** Groups and items in the order in which they are shown. */
  readonly rows = computed<readonly GridRow[]>(() => this.table.getRowModel().rows);

  readonly editing = new GridEditing(this);
  readonly details: GridDetails;
  /**
   * `toObservable` repeats its latest value to a new subscriber, so `renew` needn't wait if no row
   * is being edited at that moment.
   */
  private readonly isFree$ = toObservable(computed(() => this.editing.row() === null)).pipe(filter(Boolean));

  private readonly selected = computed(() => new Set(this.shared.selectedRowKeys()));
  /**
   * The row id where a selection with Shift starts.
   */
  private lastSelected: string | undefined;
  /** Ids for items without a key, by the items themselves. */
  private readonly ids = new WeakMap<object, string>();
  private count = 0;

  constructor(
    readonly settings: Signal<GridSettings>,
    readonly shared: SharedState,
    readonly tell: Tell,
  ) {
    this.details = new GridDetails(settings);
    // The cleanup runs before the next source is taken up and when the grid's owner is destroyed,
    // so a replaced source doesn't live on.
    effect((onCleanup) => {
      const source = this.source();
      onCleanup(() => {
        source.dispose();
      });
    });
    effect(() => {
      const state = this.stored();
      // Arranged afresh instead of read from `columns`, so that a person's later changes to the
      // columns don't run this again.
      const own = arrangeColumns(this.definitions(), state?.columns ?? []).flatMap(ownFilters);
      // `takeState` reads and writes the filter. If that were tracked, each typed filter would run
      // the effect and be mixed with the columns' own filters again.
      untracked(() => {
        this.takeState(state, own);
      });
    });
    effect((onCleanup) => {
      const [source, query] = [this.source(), this.query()];
      const ask = () => {
        source.ask(query);
      };
      // With nothing on the page there is nothing to keep responsive, so the query goes out at
      // once. Untracked, because arriving items must not cause another query.
      if (untracked(source.items).length === 0) {
        untracked(ask);
        return;
      }
      const soon = setTimeout(ask); // after a pause, in which the page shows the pressed button
      onCleanup(() => {
        // A newer query or source cancels the waiting one, so several quick changes lead to one
        // load.
        clearTimeout(soon);
      });
    });
    effect(() => {
      // Happens when the last page empties: with 20 a page and index 2, going from 41 items to 40
      // leaves 2 pages, and `setPage` moves to index 1. A count of 0 changes nothing, so a
      // restored page index stays.
      const isLeft = this.pageIndex() >= this.pageCount() && this.source().totalCount() > 0;
      if (isLeft)
        untracked(() => {
          this.setPage(this.pageIndex());
        });
    });
  }

  keyOf(item: unknown): unknown {
    // Without a key expression the item is its own key. Selection then goes by object identity,
    // and a reloaded copy counts as another item.
    return this.key() ? readField(item, this.key()) : item;
  }

  /** Whether a row is in the list and in view, where its values can be corrected. */
  isListed(key: unknown): boolean {
    const [shown, data] = [this.source().items(), this.data()];
    // A host source is judged by the shown items alone. For a plain list the key must also be in
    // the host's data, and a missing list contains nothing.
    const lists = isHostSource(data) ? [shown] : [shown, data ?? []];
    return lists.every((items) => items.some((item) => this.keyOf(item) === key));
  }

  /** The present layout, for storing. */
  state(): GridState {
    return {
      columns: this.columns().map((column) => layoutOf(column, this.filters())),
      filterValue: joinFilters(this.filters()),
      searchText: this.searchText(),
      pageIndex: this.pageIndex(),
      pageSize: this.pageSize(),
      selectedRowKeys: this.shared.selectedRowKeys(),
    };
  }

  /** Restores the host's layout. */
  resetLayout(): void {
    // If nothing was stored, this is no change and neither `columns` nor the effect reacts, so the
    // steps below reset the rest directly.
    this.stored.set(null);
    this.columns.set(this.definitions());
    this.searchText.set('');
    this.pageSize.set(this.settings().pageSize);
    this.filter().set(joinFilters(this.definitions().flatMap(ownFilters)));
  }

  refresh(): void {
    // `forget` is optional on a store; where there is one, it runs before the new load.
    this.store().forget?.();
    this.source().reload();
  }

  /** Reloads the list after a change, but shows it only when nothing is being edited. */
  renew(): void {
    this.store().forget?.();
    this.source().renew(this.isFree$);
  }

  /** All rows that pass the filters, with the columns that are shown or grouped. */
  async contentToExport(
    selectedRowsOnly = false,
  ): Promise<{ columns: readonly GridColumn[]; items: readonly unknown[] }> {
    // Asks the store directly, so the rows on the page stay as they are. The promise rejects if
    // the load fails.
    const { data } = await firstValueFrom(this.store().load({ ...this.query(), skip: 0, take: Infinity }));
    return {
      columns: [...this.groups(), ...this.visibleColumns()].filter(hasValues),
      items: selectedRowsOnly ? data.filter((item) => this.selected().has(this.keyOf(item))) : data,
    };
  }

  clearFilter(): void {
    // With synced filters both lines clear the same signal; otherwise the grid's filters and the
    // host's must each be cleared.
    this.filter().set(null);
    this.shared.filterValue.set(null);
    this.searchByText('');
  }

  searchByText(text: string): void {
    this.change('searchPanel.text', this.searchText, text);
  }

  /** Describes the present filters in words. */
  filterText(): string {
    return this.filters()
      .map((filter) => describeFilter(filter, this.columns()))
      .join(' and ');
  }

  filterOf(column: GridColumn, place: FilterPlace): Condition | undefined {
    return this.filters().find(isFilterOf(column, place));
  }

  /**
   * Replaces the column's condition from this place and keeps those from other places. Null just
   * removes it; a new condition goes last.
   */
  setFilter(column: GridColumn, place: FilterPlace, condition: Condition | null): void {
    const isOld = isFilterOf(column, place);
    const others = this.filters().filter((filter) => !isOld(filter));
    this.change('filterValue', this.filter(), joinFilters(condition ? [...others, condition] : others));
  }

  setPage(index: number): void {
    // With 3 pages, index 7 becomes 2 and -1 becomes 0.
    this.change('paging.pageIndex', this.pageIndex, Math.min(Math.max(index, 0), this.pageCount() - 1));
  }

  setPageSize(size: number): void {
    this.change('paging.pageSize', this.pageSize, size);
  }

  canSort(column: GridColumn): boolean {
    return this.settings().sortingMode !== 'none' && column.allowSorting !== false && hasValues(column);
  }

  /** Sorts by a column, or changes its order. With Shift, the others stay sorted. */
  sortBy(column: GridColumn, event: Event): void {
    // The table's handler reads Shift from the event and works out the next order. The result
    // comes back through `onSortingChange`.
    if (this.canSort(column)) this.table.getColumn(columnId(column))?.getToggleSortingHandler()?.(event);
  }

  /** Sets a column's sorting. The other columns stay sorted if the grid allows several. */
  sortAs(column: GridColumn, order: 'asc' | 'desc' | null): void {
    const sorted = this.table.getColumn(columnId(column));
    if (order) sorted?.toggleSorting(order === 'desc', this.settings().sortingMode === 'multiple');
    else sorted?.clearSorting();
  }

  patchColumn(id: string, patch: Partial<GridColumn>): void {
    this.patchColumns((column) => (columnId(column) === id ? patch : {}));
  }

  /** Moves a column before another one; null moves it to the end. */
  moveColumn(id: string, before: string | null): void {
    const moved = this.columns().find((column) => columnId(column) === id);
    if (!moved || id === before) return;
    const others = this.columns().filter((column) => column !== moved);
    // Sought in the list without the moved column, so the index needs no correction: moving a
    // before c in a, b, c finds 1 in b, c and gives b, a, c. An unknown `before` means the end.
    const index = others.findIndex((column) => columnId(column) === before);
    this.change('columns', this.columns, others.toSpliced(index < 0 ? others.length : index, 0, moved));
  }

  groupBy(id: string): void {
    // The count of present groups makes this the innermost level. A column already grouped moves
    // there too: with a at 0 and b at 1, grouping by a sets it to 2.
    this.patchColumn(id, { groupIndex: this.groups().length });
  }

  ungroup(id: string): void {
    this.patchColumn(id, { groupIndex: null });
  }

  /** Opens or closes a group, or the details of a row. */
  async toggle(row: GridRow): Promise<void> {
    const isGroup = row.getIsGrouped();
    // A group has no item key, so its row id stands in, also in the events.
    const key = isGroup ? row.id : this.keyOf(row.original);
    const isOpen = isGroup ? row.getIsExpanded() : this.details.isOpen(key);
    // Only opening is announced and can be canceled; closing goes ahead without an event.
    if (!isOpen && (await isCanceled(this.tell('rowExpanding', { key })))) return;
    if (isGroup) row.toggleExpanded();
    else this.details.toggle(key);
    if (!isOpen) this.tell('rowExpanded', { key });
  }

  /** `rowIndex` counts the rows as they stand now. */
  async editRow(rowIndex: number): Promise<void> {
    const row = this.rows()[rowIndex];
    if (row) await this.editing.start(this.keyOf(row.original), row.original);
  }

  async deleteRow(rowIndex: number): Promise<void> {
    const row = this.rows()[rowIndex];
    if (row) await this.editing.deleteRow(this.keyOf(row.original), row.original);
  }

  getRowIndexByKey(key: unknown): number {
    // A group row carries its first item as `original`, so it would match that item's key if it
    // weren't skipped. It still counts in the index, as `editRow` expects; -1 means not found.
    return this.rows().findIndex((row) => !row.getIsGrouped() && this.keyOf(row.original) === key);
  }

  /** Puts a dragged column in the place of `target`. */
  dropColumn(id: string, target: string): void {
    const ids = this.columns().map(columnId);
    const index = ids.indexOf(target);
    this.ungroup(id);
    // To the right, the column goes behind the target: in a, b, c, dropping a on c finds no next
    // id, so null puts it at the end. To the left it goes before the target: c on a gives c, a, b.
    this.moveColumn(id, (ids.indexOf(id) < index ? ids[index + 1] : target) ?? null);
  }

  setWidths(ids: readonly string[], widths: readonly number[]): void {
    this.patchColumns((column) => {
      // Both lists run in parallel. A column that isn't in `ids` gives index -1, finds no width
      // and keeps its own.
      const width = widths[ids.indexOf(columnId(column))];
      return width === undefined ? {} : { width: Math.round(width) };
    });
  }

  /** All values of a column, to filter by them. If the host loads pages, only those of the first thousand items. */
  valuesOf(column: GridColumn): DataSource {
    // The constructor's effect disposes of `source` alone, so this data source is the caller's to
    // dispose of.
    const values = new DataSource(this.store(), { take: 1000, sort: [this.toSort({ ...column, sortOrder: 'asc' })] });
    values.ask(this.isRemote() ? {} : { take: Infinity });
    return values;
  }

  isKeySelected(key: unknown): boolean {
    return this.selected().has(key);
  }

  isSelected(row: GridRow): boolean {
    return this.isKeySelected(this.keyOf(row.original));
  }

  /** Selects the rows of all pages, or of this page only if the host has set that. */
  selectAll(isSelected: boolean): void {
    if (!isSelected) this.setSelection([]);
    else if (this.settings().selectAllMode === 'page')
      this.setSelection(
        this.source()
          .items()
          .map((item) => this.keyOf(item)),
      );
    else {
      // Remembered for the comparison below. `query` gives the same object until its content
      // changes, so comparing by identity is enough.
      const [source, query] = [this.source(), this.query()];
      source.store.load({ ...query, skip: 0, take: Infinity }).subscribe({
        next: ({ data }) => {
          // ignores an answer about rows that are no longer shown
          if (this.source() === source && this.query() === query)
            this.setSelection(data.map((item) => this.keyOf(item)));
        },
        error: (failure: unknown) => {
          source.fail(failure);
        },
      });
    }
  }

  /** Selects a row as files are selected in a folder: Ctrl adds it, Shift adds all rows up to it. */
  select(row: GridRow, { isAdded = false, isRange = false } = {}): void {
    const { selectionMode } = this.settings();
    if (selectionMode === 'none') return;
    const key = this.keyOf(row.original);
    const keys = [...this.selected()];
    if (selectionMode === 'single') this.setSelection([key]);
    else if (isRange) this.setSelection([...new Set([...keys, ...this.keysUpTo(row)])]);
    else if (!isAdded) this.setSelection([key]);
    else this.setSelection(this.selected().has(key) ? keys.filter((one) => one !== key) : [...keys, key]);
    // Set after a range too, so the next one starts from this row.
    this.lastSelected = row.id;
  }

  deselect(key: unknown): void {
    if (this.isKeySelected(key)) this.setSelection([...this.selected()].filter((one) => one !== key));
  }

  setSelection(keys: readonly unknown[]): void {
    const before = this.shared.selectedRowKeys() ?? [];
    if (isSameValue(before, keys)) return;
    // Must come before the event below, which reads the new selection from `selected`. The host
    // therefore hears `optionChanged` first.
    this.change('selectedRowKeys', this.shared.selectedRowKeys, keys);
    // Holds the keys from before. Going from 1, 2 to 2, 3 reports 3 as selected and 1 as
    // deselected.
    const isNew = new Set(before);
    this.tell('selectionChange', {
      selectedRowKeys: keys,
      selectedRowsData: this.source()
        .items()
        .filter((item) => this.selected().has(this.keyOf(item))),
      currentSelectedRowKeys: keys.filter((key) => !isNew.has(key)),
      currentDeselectedRowKeys: before.filter((key) => !this.selected().has(key)),
    });
  }

  /** Changes a setting, and tells the host. */
  change<T>(name: string, state: WritableSignal<T>, value: T): void {
    const previousValue = state();
    // Setting an equal value does nothing and sends no event, which also keeps a host that writes
    // the value back from causing a loop here.
    if (isSameValue(previousValue, value)) return;
    state.set(value);
    // `paging.pageIndex` is sent with the name `paging` and the full name as it is.
    this.tell('optionChanged', { name: name.split('.')[0], fullName: name, value, previousValue });
  }

  /**
   * Each column becomes a new object, so a column kept from earlier must be found again by its id.
   */
  private patchColumns(patchOf: (column: GridColumn) => Partial<GridColumn>): void {
    this.change(
      'columns',
      this.columns,
      this.columns().map((column) => ({ ...column, ...patchOf(column) })),
    );
  }

  private takeState(state: GridState | null, own: readonly Condition[]): void {
    // A layout without a `filterValue` keeps the present filter, while null clears it. A column's
    // own condition replaces one with the same field and operation: own age > 10 removes age > 5
    // but leaves age < 60.
    const others = splitFilter(state?.filterValue === undefined ? this.filter()() : state.filterValue).filter(
      (filter) => !own.some(([id, operation]) => filter[0] === id && filter[1] === operation),
    );
    this.filter().set(joinFilters([...others, ...own]));
    if (state?.searchText) this.searchText.set(state.searchText);
    if (state?.pageSize) this.pageSize.set(state.pageSize);
    // Must come last, because a new filter, search text or page size sets the page back to 0.
    if (state?.pageIndex) this.pageIndex.set(state.pageIndex);
  }

  private toQuery(): Query {
    const [columns, isRemote] = [this.columns(), this.isRemote()];
    const field = (column: GridColumn) => (isRemote ? columnId(column) : textField(column));
    const filter = joinFilters(this.allFilters());
    const text = this.searchText();
    const isPaged = this.settings().pagingEnabled;
    // Page index 2 with 20 a page skips 40 and takes 20. The search covers hidden columns as well,
    // since it goes through `columns`.
    return {
      skip: isPaged ? this.pageIndex() * this.pageSize() : 0,
      take: isPaged ? this.pageSize() : Infinity,
      sort: this.sorting().map((column) => this.toSort(column)),
      group: this.groups().map((column) => this.toSort(column)),
      filter: filter && !isRemote ? toLocalFilter(filter, columns) : filter,
      search: text ? { text, mode: 'contains', fields: columns.filter(hasValues).map(field) } : null,
    };
  }

  private toSort(column: GridColumn): Sort {
    const descending = column.sortOrder === 'desc';
    return {
      field: this.isRemote() ? columnId(column) : column.lookup ? textField(column) : valueField(column),
      descending,
    };
  }

  private keysUpTo(row: GridRow): unknown[] {
    const rows = this.rows().filter((one) => !one.getIsGrouped());
    const ends = [rows.indexOf(row), rows.findIndex(({ id }) => id === this.lastSelected)];
    // From row 5 with the last selection at 2, this gives rows 2 to 5. If the earlier row is no
    // longer shown, its index is -1 and the range starts at the first row.
    const [from, to] = [Math.max(0, Math.min(...ends)), Math.max(...ends)];
    return rows.slice(from, to + 1).map(({ original }) => this.keyOf(original));
  }

  private idOf(key: unknown): string {
    if (typeof key !== 'object' || key === null) return String(key);
    // The same object keeps its id, so a row without a key stays the same row for the table while
    // its object is reused.
    const id = this.ids.get(key) ?? `item-${String(++this.count)}`;
    this.ids.set(key, id);
    return id;
  }
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number';
}

function update<T>(change: Updater<T>, old: T): T {
  // The table passes either a new value or a function of the old one.
  return typeof change === 'function' ? (change as (old: T) => T)(old) : change;
}
