import type { Filter } from '../query';
import { columnId, type ColumnLayout, type GridColumn } from './grid-column';
import { isFilterOf } from './grid-filters';

/** A grid's layout, as stored. */
export interface GridState {
  readonly columns?: readonly ColumnLayout[];
  readonly filterValue?: Filter | null;
  readonly searchText?: string;
  readonly pageIndex?: number;
  readonly pageSize?: number;
  readonly selectedRowKeys?: readonly unknown[] | null;
}

/**
 * A column's layout. Missing values become null, so that a sorting that was removed doesn't come back from the column's
 * definition.
 */
export function layoutOf(column: GridColumn, filters: readonly Filter[]): ColumnLayout {
  const { dataField, name, visible, width, sortOrder, sortIndex, groupIndex } = column;
  const typed = filters.find(isFilterOf(column, 'row'));
  const picked = filters.find(isFilterOf(column, 'header'));
  return {
    ...(dataField !== undefined && { dataField }),
    ...(name !== undefined && { name }),
    visible: visible !== false,
    width: width ?? null,
    sortOrder: sortOrder ?? null,
    sortIndex: sortIndex ?? null,
    groupIndex: groupIndex ?? null,
    filterValue: typed?.[2] ?? null,
    selectedFilterOperation: typed?.[1] ?? null,
    filterValues: (picked?.[2] as readonly unknown[] | undefined) ?? null,
  };
}

/** Arranges columns as a stored layout has them. New ones come last. */
export function arrangeColumns(
  definitions: readonly GridColumn[],
  layouts: readonly ColumnLayout[],
): readonly GridColumn[] {
  const places = new Map(layouts.map((layout, index) => [columnId(layout), { layout, index }]));
  return definitions
    .map((column) => ({ column, place: places.get(columnId(column)) }))
    .sort((a, b) => (a.place?.index ?? Infinity) - (b.place?.index ?? Infinity) || 0)
    .map(({ column, place }) => ({ ...column, ...place?.layout }));
}
