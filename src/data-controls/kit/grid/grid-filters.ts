/*
 * Builds, splits, describes and translates filters, which are either one condition (`[field,
 * operation, value]`) or parts with "and" or "or" between them. Conditions name a column by its
 * id, which is how the functions find the column again. `splitFilter` and `joinFilters` let one
 * column's condition be replaced without touching the others. For items already loaded,
 * `toLocalFilter` swaps the ids for ways to read the cells, since ids alone say nothing about
 * calculated values or formatted texts.
 */
import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { type Condition, type Filter, isCondition, type Operation } from '../query';
import type { FieldPath } from '../read-field';
import { captionOf, columnId, type GridColumn, isDateColumn, readValue, textOf, valueOf } from './grid-column';

/** The two filters of a column: a value typed in the filter row, and values picked in the header. */
export type FilterPlace = 'row' | 'header';

/**
 * The two operations left out have no entry here, so `describeFilter` has to handle them before it
 * looks one up.
 */
export const operations: Readonly<Record<Exclude<Operation, 'between' | 'anyof'>, string>> = {
  contains: 'Contains',
  notcontains: 'Does not contain',
  startswith: 'Starts with',
  endswith: 'Ends with',
  '=': 'Equals',
  '<>': 'Does not equal',
  '<': 'Less than',
  '>': 'Greater than',
  '<=': 'Less than or equal to',
  '>=': 'Greater than or equal to',
};

/** Splits a filter into its parts joined by "and". */
export function splitFilter(filter: Filter | null): readonly Filter[] {
  // `[a, 'and', b]` gives `[a, b]`. A single condition or a group with "or" stays whole, as its
  // parts don't hold on their own.
  if (!filter?.length) return [];
  if (isCondition(filter) || filter.includes('or')) return [filter];
  return filter.filter((part) => typeof part !== 'string');
}

export function joinFilters(parts: readonly Filter[]): Filter | null {
  // No parts give null and one part is returned without a group around it. `[a, b]` becomes `[a,
  // 'and', b]`; `flatMap` unwraps just one level, so the conditions themselves stay intact.
  if (parts.length < 2) return parts[0] ?? null;
  return parts.flatMap((part, i) => (i === 0 ? [part] : (['and', part] as const)));
}

/** Finds the condition that one of a column's two filters has set. */
export function isFilterOf(column: GridColumn, place: FilterPlace): (filter: Filter) => filter is Condition {
  // The operation tells the two filters apart: "anyof" comes from the header, everything else from
  // the filter row.
  return (filter): filter is Condition =>
    isCondition(filter) && filter[0] === columnId(column) && (filter[1] === 'anyof') === (place === 'header');
}

/** The filters of columns as the host or a stored layout has set them. */
export function ownFilters(column: GridColumn): readonly Condition[] {
  const { filterValue, filterValues, selectedFilterOperation } = column;
  const id = columnId(column);
  // A column can yield both conditions, one or none. An empty list of picked values counts as no
  // filter.
  return [
    ...(isGiven(filterValue) ? [[id, selectedFilterOperation ?? defaultOperation(column), filterValue] as const] : []),
    ...(filterValues?.length ? [[id, 'anyof', filterValues] as const] : []),
  ];
}

export function defaultOperation(column: GridColumn): Operation {
  return ['number', 'boolean', 'date', 'datetime'].includes(column.dataType ?? '') || column.lookup ? '=' : 'contains';
}

/** Prepares a filter for items that are loaded: only the columns know calculated values, dates and texts for keys. */
export function toLocalFilter(filter: Filter, columns: readonly GridColumn[]): Filter {
  // Groups are walked down to their conditions; the words between the parts stay as they are.
  if (!isCondition(filter))
    return filter.map((part) => (typeof part === 'string' ? part : toLocalFilter(part, columns)));
  const [field, operation, value] = filter;
  const column = columns.find((one) => columnId(one) === field);
  if (!column) return filter;
  // These compare text, so they look at what the cell shows rather than at the stored key or
  // number.
  if (['contains', 'notcontains', 'startswith', 'endswith'].includes(operation)) {
    return [textField(column), operation, value];
  }
  // Picked values are turned into texts and compared with the cells' texts, so two keys with the
  // same text match the same rows.
  if (operation === 'anyof') {
    return [textField(column), operation, (value as readonly unknown[]).map((one) => textOf(column, one))];
  }
  return isDateColumn(column) ? byDate(column, operation, value) : [valueField(column), operation, value];
}

export function valueField(column: GridColumn): FieldPath {
  // A plain field keeps its path; calculated, date and unbound columns need a function that works
  // the value out for each item.
  return column.calculateCellValue || isDateColumn(column) || !column.dataField
    ? (item) => valueOf(column, item)
    : column.dataField;
}

/** Reads a cell's text from an item, for searching and sorting. */
export function textField(column: GridColumn): FieldPath {
  const isPlain = !column.lookup && !column.calculateCellValue && (column.dataType ?? 'string') === 'string';
  return isPlain && column.dataField ? column.dataField : (item) => textOf(column, valueOf(column, item));
}

export function describeFilter(filter: Filter, columns: readonly GridColumn[]): string {
  if (!isCondition(filter)) {
    return filter.map((part) => (typeof part === 'string' ? part : `(${describeFilter(part, columns)})`)).join(' ');
  }
  const [field, operation, value] = filter;
  const column = columns.find((one) => columnId(one) === field);
  const toText = (one: unknown) => (column ? textOf(column, one) : String(one)) || '(Blanks)';
  // For texts "Red" and an empty one in a column captioned Color, "anyof" reads "Color is Red,
  // (Blanks)".
  const words = Array.isArray(value) ? value.map(toText).join(operation === 'between' ? ' to ' : ', ') : toText(value);
  const verb = operation === 'anyof' || operation === 'between' ? 'is' : operations[operation].toLowerCase();
  return `${column ? captionOf(column) : String(field)} ${verb} ${words}`;
}

/** Compares whole days. */
function byDate(column: GridColumn, operation: Operation, value: unknown): Filter {
  const field = valueField(column);
  const days = Array.isArray(value) ? value.map((one) => readValue(column, one)) : readValue(column, value);
  // Columns with a time are compared to the moment, and lists such as the two ends of "between"
  // pass through with their values read as dates.
  if (column.dataType === 'datetime' || !(days instanceof Date)) return [field, operation, days];
  // A date stands for its whole day. "Equals 5 May" becomes between the first and last moment of 5
  // May. "<" and ">=" measure from the start of the day, ">" and "<=" from its end, so "<= 5 May"
  // includes that afternoon.
  const [start, end] = [startOfDay(days), endOfDay(days)];
  if (operation === '=') return [field, 'between', [start, end]];
  if (operation === '<>') return [[field, '<', start], 'or', [field, '>', end]];
  return [field, operation, operation === '<' || operation === '>=' ? start : end];
}

function isGiven(value: unknown): boolean {
  // False and 0 are real filter values, so a plain truth test would lose them.
  return value !== undefined && value !== null && value !== '';
}
