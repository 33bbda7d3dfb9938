/*
 * Filters, searches, sorts and pages a list in memory. queryList() keeps the items that pass both
 * the filter and the search, orders them by group and then by sort, and cuts out the page. Filter
 * and search both end in meets(), which uses compareValues() wherever it isn't looking for a part
 * of a text. Sorting relies on the same comparison, so values that are equal to a filter also
 * share a place in the order.
 */
import { asText, type FieldPath, readField } from './read-field';

export type Operation =
  '=' | '<>' | '<' | '<=' | '>' | '>=' | 'contains' | 'notcontains' | 'startswith' | 'endswith' | 'between' | 'anyof';
export type Condition = readonly [field: FieldPath, operation: Operation, value: unknown];
/** One condition, or several with "and" or "or" between them: `[['age', '>', 17], 'and', ['city', '=', 'Hue']]`. */
export type Filter = Condition | readonly (Filter | 'and' | 'or')[];

export interface Sort {
  readonly field: FieldPath;
  readonly descending?: boolean;
}

export interface Search {
  readonly text: string;
  readonly fields: readonly FieldPath[];
  readonly mode: 'contains' | 'startswith' | 'equals';
}

/**
 * What is asked of a data source. Sorting by `group` comes before `sort`, so that the rows of a group stand together.
 */
export interface Query {
  readonly skip: number;
  /** `Infinity` for all items. */
  readonly take: number;
  readonly sort: readonly Sort[];
  readonly group: readonly Sort[];
  readonly filter: Filter | null;
  readonly search: Search | null;
}

export interface Page<T> {
  readonly data: readonly T[];
  readonly totalCount: number;
}

/**
 * With 'base', texts that differ only in case or accents are equal, by the rules of the user's
 * locale.
 */
const collator = new Intl.Collator(undefined, { sensitivity: 'base' });

/** Answers a query from a list. */
export function queryList<T>(items: readonly T[], query: Query): Page<T> {
  const { filter, search, skip, take } = query;
  const found = items.filter((item) => (!filter || passes(item, filter)) && (!search || isFound(item, search)));
  const order = [...query.group, ...query.sort];
  const sorted = order.length > 0 ? sortBy(found, order) : found;
  // The total counts all the items found, not just those of the page. A `take` of Infinity slices
  // to the end.
  return { data: sorted.slice(skip, skip + take), totalCount: found.length };
}

export function passes(item: unknown, filter: Filter): boolean {
  if (isCondition(filter)) return meets(readField(item, filter[0]), filter[1], filter[2]);
  // Parts may be groups themselves: [A, 'and', [B, 'or', C]] needs A and one of the other two. An
  // empty list lets every item pass.
  const parts = filter.filter((part) => typeof part !== 'string');
  return filter.includes('or') ? parts.some((part) => passes(item, part)) : parts.every((part) => passes(item, part));
}

export function isFound(item: unknown, { text, fields, mode }: Search): boolean {
  // The other two modes have the same names as their operations. An empty text finds everything;
  // otherwise one matching field is enough.
  const operation = mode === 'equals' ? '=' : mode;
  return !text || fields.some((field) => meets(asText(readField(item, field)), operation, text));
}

/** Orders two values: missing ones first, texts without regard to case. */
export function compareValues(a: unknown, b: unknown): number {
  const [one, other] = [comparable(a), comparable(b)];
  // Two missing values give 0, and a missing one against 5 gives 0 - 1 = -1.
  if (one === null || other === null) return Number(one !== null) - Number(other !== null);
  if (typeof one === 'number' && typeof other === 'number') return one - other;
  return collator.compare(String(one), String(other));
}

function sortBy<T>(items: readonly T[], order: readonly Sort[]): T[] {
  // For a descending field the ranks are negative, so the sort below can go upwards for all
  // fields.
  const ranks = order.map(({ field, descending }) => rankValues(items, field, descending ? -1 : 1));
  const places = items.map((_, place) => place);
  // Sorts positions instead of items, since the ranks are looked up by an item's original
  // position.
  places.sort((a, b) => {
    for (const rank of ranks) {
      const difference = (rank[a] ?? 0) - (rank[b] ?? 0);
      if (difference !== 0) return difference;
    }
    // Items that tie in every field keep the order of the list, also when sorted downwards.
    return a - b;
  });
  return places.map((place) => items[place] as T);
}

/** The rank of each item's value. Texts are slow to compare, so only different values are compared. */
function rankValues(items: readonly unknown[], field: FieldPath, direction: 1 | -1): Float64Array {
  const values = items.map((item) => comparable(readField(item, field)));
  const ranks = new Map<unknown, number>();
  let [rank, previous]: [number, unknown] = [0, undefined];
  for (const value of [...new Set(values)].sort(compareValues)) {
    // Different values that compare as equal share a rank, so that the next field can decide
    // between them: 'b', 'A', 'a' get the ranks 1, 0, 0. The first value has no predecessor and
    // keeps 0.
    if (ranks.size > 0 && compareValues(previous, value) !== 0) rank++;
    ranks.set(value, rank * direction);
    previous = value;
  }
  return Float64Array.from(values, (value) => ranks.get(value) ?? 0);
}

/**
 * A group starts with another filter, which is an array, while a condition starts with its field:
 * a function or a text.
 */
export function isCondition(filter: Filter): filter is Condition {
  return typeof filter[0] === 'function' || (typeof filter[0] === 'string' && filter.length === 3);
}

function meets(value: unknown, operation: Operation, sought: unknown): boolean {
  const [text, part] = [asText(value).toLowerCase(), asText(sought).toLowerCase()];
  switch (operation) {
    case 'contains':
      return text.includes(part);
    case 'notcontains':
      return !text.includes(part);
    case 'startswith':
      return text.startsWith(part);
    case 'endswith':
      return text.endsWith(part);
    case 'anyof':
      return (sought as readonly unknown[]).some((one) => compareValues(value, one) === 0);
    case 'between': {
      const [from, to] = sought as readonly [unknown, unknown];
      // Both ends are included. [5, null] has no upper end and takes 5 as well as 900, but no
      // missing value.
      return isMissing(value) ? false : !(isBelow(value, from) || isBelow(to, value));
    }
    case '=':
      return compareValues(value, sought) === 0;
    case '<>':
      return compareValues(value, sought) !== 0;
    default:
      // Missing values sort first, so without this check they would pass as less than any number.
      return !isMissing(value) && compares(compareValues(value, sought), operation);
  }
}

function compares(difference: number, operation: '<' | '<=' | '>' | '>='): boolean {
  if (difference === 0) return operation.endsWith('=');
  // A difference of -1 fits '<' and '<=', which both start with '<'.
  return operation.startsWith(difference < 0 ? '<' : '>');
}

/** False if either value is missing: an open end of a range excludes nothing. */
function isBelow(a: unknown, b: unknown): boolean {
  return !isMissing(a) && !isMissing(b) && compareValues(a, b) < 0;
}

function isMissing(value: unknown): boolean {
  return value === null || value === undefined || value === '';
}

/**
 * Dates become milliseconds and booleans 0 or 1, so they compare as numbers; other values compare
 * as texts.
 */
function comparable(value: unknown): string | number | null {
  if (value === null || value === undefined) return null;
  if (value instanceof Date) return value.getTime();
  return typeof value === 'number' || typeof value === 'boolean' ? Number(value) : asText(value);
}
