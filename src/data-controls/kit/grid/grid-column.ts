import { formatDate } from '../../../app/base/helpers/date-formats';
import { isValidDate, readDate } from '../../../app/base/helpers/date-helpers';
import { findChosen } from '../editor/find-chosen';
import { formatNumber, type NumberFormat } from '../format-number';
import type { Operation } from '../query';
import { asText, readField } from '../read-field';

/** The part of a column that people can change, and that is stored. */
export interface ColumnLayout {
  readonly dataField?: string;
  readonly name?: string;
  /** Default true. */
  readonly visible?: boolean;
  /** In pixels. */
  readonly width?: number | null;
  readonly sortOrder?: 'asc' | 'desc' | null;
  readonly sortIndex?: number | null;
  readonly groupIndex?: number | null;
  /** The value typed in the filter row. */
  readonly filterValue?: unknown;
  readonly selectedFilterOperation?: Operation | null;
  /** The values picked in the header filter. */
  readonly filterValues?: readonly unknown[] | null;
}

/** A column as defined by a host. What it doesn't forbid is allowed. */
export interface GridColumn extends ColumnLayout {
  readonly caption?: string;
  readonly dataType?: 'string' | 'number' | 'date' | 'datetime' | 'boolean';
  /** For dates a pattern of `formatDate`, otherwise a number format. */
  readonly format?: string | NumberFormat;
  readonly calculateCellValue?: (item: unknown) => unknown;
  readonly lookup?: { dataSource: readonly unknown[]; valueExpr: string; displayExpr: string };
  readonly trueText?: string;
  readonly falseText?: string;
  readonly alignment?: 'left' | 'center' | 'right';
  readonly cssClass?: string;
  /** The name of a template that the host has given to the grid. */
  readonly cellTemplate?: string;
  readonly editCellTemplate?: string;
  /** On a narrow page columns with a low number are hidden first. */
  readonly hidingPriority?: number;
  readonly allowSorting?: boolean;
  readonly allowFiltering?: boolean;
  readonly allowGrouping?: boolean;
  readonly allowEditing?: boolean;
}

export function columnId({ dataField, name }: ColumnLayout): string {
  return dataField ?? name ?? '';
}

/** False for columns that only hold a template. */
export function hasValues({ dataField, calculateCellValue }: GridColumn): boolean {
  return Boolean(dataField ?? calculateCellValue);
}

export function canGroup(column: GridColumn): boolean {
  return hasValues(column) && column.allowGrouping !== false;
}

export function captionOf(column: GridColumn): string {
  return column.caption ?? toWords(columnId(column));
}

export function valueOf(column: GridColumn, item: unknown): unknown {
  const value = column.calculateCellValue?.(item) ?? (column.dataField ? readField(item, column.dataField) : undefined);
  return readValue(column, value);
}

/** Turns text into a date where the column holds dates: hosts often give text, and stored layouts always do. */
export function readValue(column: GridColumn, value: unknown): unknown {
  return isDateColumn(column) && typeof value === 'string' && isValidDate(value) ? readDate(value) : value;
}

/** The text of a cell. */
export function textOf(column: GridColumn, given: unknown): string {
  const value = readValue(column, given);
  if (column.lookup) {
    const { dataSource, valueExpr, displayExpr } = column.lookup;
    return asText(readField(findChosen(value, dataSource, valueExpr), displayExpr));
  }
  if (value === null || value === undefined || value === '') return '';
  if (typeof value === 'boolean') return (value ? column.trueText : column.falseText) ?? String(value);
  if (value instanceof Date) return formatDate(value, datePattern(column));
  if (typeof value === 'number') return formatNumber(value, column.format as NumberFormat);
  return asText(value);
}

/** Numbers are aligned to the right. */
export function alignmentOf({ alignment, dataType }: GridColumn): GridColumn['alignment'] {
  return alignment ?? (dataType === 'number' ? 'right' : undefined);
}

export function isDateColumn({ dataType }: GridColumn): boolean {
  return dataType === 'date' || dataType === 'datetime';
}

export function datePattern({ dataType, format }: GridColumn): string {
  if (typeof format === 'string') return format;
  return dataType === 'datetime' ? 'MM/DD/YYYY hh:mm a' : 'MM/DD/YYYY';
}

/** Fills in the type of each column's values. Without columns from the host, makes one for each field. */
export function completeColumns(
  columns: readonly GridColumn[] | null,
  items: readonly unknown[],
): readonly GridColumn[] {
  const all = columns ?? Object.keys(items[0] ?? {}).map((dataField) => ({ dataField }));
  const values = (column: GridColumn) => items.slice(0, 100).map((item) => valueOf(column, item));
  const find = (column: GridColumn) => values(column).find((value) => value !== null && value !== undefined);
  return all.map((column) => (items.length > 0 ? { dataType: typeOf(find(column)), ...column } : column));
}

function typeOf(value: unknown): NonNullable<GridColumn['dataType']> {
  if (value instanceof Date) return 'date';
  return typeof value === 'number' || typeof value === 'boolean' ? (typeof value as 'number' | 'boolean') : 'string';
}

/** Turns "firstName" into "First Name". */
function toWords(name: string): string {
  const words = name.replace(/[._-]+/g, ' ').replace(/([a-z\d])([A-Z])/g, '$1 $2');
  return words.replace(/(^| )\w/g, (letter) => letter.toUpperCase());
}
