import { captionOf, columnId, type GridColumn, textOf, valueOf } from './grid-column';

const padding = 28;
/** Room for the arrow and the filter beside the column's name. */
const headRoom = 44;

/** The width that each column needs for its name and its first rows, within limits. */
export function measureColumns(
  columns: readonly GridColumn[],
  items: readonly unknown[],
  font: string,
): ReadonlyMap<string, number> {
  const pen = document.createElement('canvas').getContext('2d');
  const widthOf = (text: string) => pen?.measureText(text).width ?? text.length * 8;
  if (pen) pen.font = font;
  return new Map(
    columns.map((column) => {
      const texts = items.slice(0, 40).map((item) => widthOf(textOf(column, valueOf(column, item))) + padding);
      const widest = Math.max(widthOf(captionOf(column)) + padding + headRoom, ...texts);
      return [columnId(column), Math.round(Math.min(widest, 360))];
    }),
  );
}

/** The columns' widths, stretched to fill the room. Columns with a width of their own aren't stretched. */
export function spreadWidths(
  columns: readonly GridColumn[],
  ownWidths: ReadonlyMap<string, number>,
  room: number,
): readonly number[] {
  const widths = columns.map((column) => column.width ?? ownWidths.get(columnId(column)) ?? 150);
  const free = room - widths.reduce((sum, width) => sum + width, 0);
  const shared = widths.reduce((sum, width, i) => sum + (columns[i]?.width ? 0 : width), 0);
  if (free <= 0 || shared === 0) return widths;
  return widths.map((width, i) => (columns[i]?.width ? width : width + (free * width) / shared));
}

/** The columns that fit into the room. Those with the lowest priority are left out first; of equal ones, the last. */
export function fittingColumns(
  columns: readonly GridColumn[],
  ownWidths: ReadonlyMap<string, number>,
  room: number,
): readonly GridColumn[] {
  const left = [...columns];
  const sum = () => left.reduce((width, column) => width + (column.width ?? ownWidths.get(columnId(column)) ?? 150), 0);
  while (left.length > 1 && sum() > room) {
    const next = left.reduceRight((a, b) => ((b.hidingPriority ?? -1) < (a.hidingPriority ?? -1) ? b : a));
    left.splice(left.indexOf(next), 1);
  }
  return left;
}
