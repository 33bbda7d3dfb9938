/*
 * Base for parts that show items from a given list or a host's load function. The inputs decide on
 * a store and an order, from which `dxDataSource` is built; its items are then turned into
 * `groups` of rows, and `rows` is the same without the groups. All of this is derived from
 * signals, so a changed input rebuilds the data source, and the effect in the constructor disposes
 * of the old one.
 */
import { computed, Directive, effect, input, type TemplateRef } from '@angular/core';
import { type ByKey, DataSource, hostStore, listStore, type Load, type Store } from '../../data-source';
import type { Query, Sort } from '../../query';
import { asText, type FieldPath, readField } from '../../read-field';
import { EditorPart } from '../editor-part';

export interface Row {
  /**
   * The position among the data source's items. Hidden items count too, so the numbers can have
   * gaps: with the second of three items hidden, the rows have 0 and 2.
   */
  readonly index: number;
  readonly item: unknown;
  readonly key: unknown;
  readonly text: string;
  readonly title: string;
  readonly isOff: boolean;
  readonly isSeparator: boolean;
}

interface Group {
  readonly key: unknown;
  readonly items: unknown[];
}

export interface ItemGroup {
  readonly name: string;
  readonly item: Group;
  readonly rows: Row[];
}

/** Shows items from a list or from a host's function. */
@Directive()
export abstract class ItemsPart extends EditorPart {
  readonly dataSource = input<readonly unknown[]>();
  /** Plain values, each its own key and text. */
  readonly items = input<readonly unknown[]>();
  readonly valueExpr = input('key');
  readonly displayExpr = input<FieldPath>('name');
  readonly titleExpr = input<string>();
  readonly sortExpr = input('name');
  readonly dataSourceSorted = input(true);
  readonly pageSize = input<number | string>(25);
  readonly grouped = input(false);
  readonly groupBy = input('key');
  /** Whether `dataSource` holds groups, each with a `key` and `items`. */
  readonly usePreGroupedData = input(false);
  readonly useArrayStore = input(false);
  readonly customStoreLoad = input<Load | null>(null);
  readonly customStoreByKey = input<ByKey | null>(null);
  readonly isLoading = input(false);
  readonly noDataText = input('No data to display');
  readonly itemTemplate = input<TemplateRef<unknown> | null>(null);

  /**
   * With `items` the field "this" makes each value its own key, whatever `valueExpr` says.
   */
  protected readonly keyField = computed(() => (this.items() ? 'this' : this.valueExpr()));
  protected readonly textField = computed<FieldPath>(() => (this.items() ? 'this' : this.displayExpr()));
  protected readonly dxDataSource = computed(() => new DataSource(this.resolveStore(), this.order()));
  protected readonly emptyText = computed(() =>
    this.isLoading() || this.dxDataSource().isLoading() ? 'Loading data...' : this.noDataText(),
  );
  /**
   * Only neighbours with the same name share a group, so the items must arrive ordered by group:
   * keys A, A, B, A would give three groups. Without grouping all rows land in a single group with
   * an empty name, and without visible items there is no group at all.
   */
  protected readonly groups = computed(() => {
    const groups: ItemGroup[] = [];
    for (const [index, item] of this.dxDataSource().items().entries()) {
      if ((item as { visible?: boolean } | null)?.visible === false) continue;
      const key = this.grouped() ? this.groupOf(item) : '';
      const name = asText(key);
      let group = groups.at(-1);
      if (group?.name !== name) groups.push((group = { name, item: { key, items: [] }, rows: [] }));
      group.item.items.push(item);
      group.rows.push(this.toRow(item, index));
    }
    return groups;
  });
  protected readonly rows = computed<readonly Row[]>(() => this.groups().flatMap(({ rows }) => rows));

  /** The items of `dataSource` without their groups. */
  protected readonly list = computed(() => {
    const list = this.items() ?? this.dataSource() ?? [];
    return this.isPreGrouped() ? (list as readonly Group[]).flatMap(({ items }) => items) : list;
  });
  private readonly isPreGrouped = computed(() => this.grouped() && this.usePreGroupedData());
  /**
   * Maps each item to the key of the group it came in, since `list` flattens the groups away. The
   * lookup is by identity, and an item found in two groups gets the key of the later one.
   */
  private readonly givenGroups = computed(() => {
    const groups = this.isPreGrouped() ? ((this.dataSource() ?? []) as readonly Group[]) : [];
    return new Map(groups.flatMap(({ key, items }) => items.map((item) => [item, key] as const)));
  });

  constructor() {
    super();
    effect((onCleanup) => {
      const source = this.dxDataSource();
      // Runs when a new data source takes over and when the component is destroyed.
      onCleanup(() => {
        source.dispose();
      });
    });
  }

  protected order(): Partial<Query> {
    // Groups made by the host and plain `items` keep the order in which they were given.
    const isSorted = this.dataSourceSorted() && !this.isPreGrouped() && !this.items();
    const sort: Sort[] = isSorted ? [{ field: this.sortExpr() }] : [];
    const group: Sort[] = this.grouped() && !this.isPreGrouped() ? [{ field: this.groupBy() }] : [];
    return { sort, group, take: Number(this.pageSize()) };
  }

  protected textOf(item: unknown): string {
    return asText(readField(item, this.textField()));
  }

  private resolveStore(): Store {
    // `useArrayStore` wins over a load function; without either, the items come from `list`.
    const load = this.useArrayStore() ? null : this.customStoreLoad();
    return load ? hostStore(load, this.customStoreByKey()) : listStore(this.list(), this.keyField());
  }

  private groupOf(item: unknown): unknown {
    // Falls back to the item's own field if the host gave no group for it.
    return this.givenGroups().get(item) ?? readField(item, this.groupBy());
  }

  protected toRow(item: unknown, index: number): Row {
    // An item may be null or a plain value, and null can't be destructured, hence the empty
    // object. Only a real `true` counts for either flag.
    const { disabled, isSeparator } = (item ?? {}) as { disabled?: boolean; isSeparator?: boolean };
    const text = this.textOf(item);
    const title = asText(readField(item, this.titleExpr() ?? this.textField()));
    const key = readField(item, this.keyField());
    return { index, item, key, text, title, isOff: disabled === true, isSeparator: isSeparator === true };
  }
}
