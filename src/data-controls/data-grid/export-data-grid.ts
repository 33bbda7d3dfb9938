import type { Grid } from '../kit/grid/grid';
import { captionOf, type GridColumn, isDateColumn, textOf, valueOf } from '../kit/grid/grid-column';

export interface ExportEvent {
  readonly component: Grid;
  readonly fileName?: string | null;
  readonly selectedRowsOnly?: boolean;
}

export async function exportDataGridToExcel(event: ExportEvent): Promise<void> {
  try {
    const { default: writeExcelFile } = await import('write-excel-file/browser');
    const { columns, items } = await event.component.contentToExport(event.selectedRowsOnly);
    const heads = columns.map((column) => ({
      value: captionOf(column),
      fontWeight: 'bold' as const,
      align: 'center' as const,
    }));
    const rows = items.map((item) => columns.map((column) => toExcelCell(column, valueOf(column, item))));
    const file = writeExcelFile([heads, ...rows], { sheet: 'Sheet' }, { fontFamily: 'Calibri', fontSize: 11 });
    saveFile(await file.toBlob(), 'application/octet-stream', `${event.fileName ?? 'DataGrid'}.xlsx`);
  } catch (failure) {
    console.error('Error exporting datagrid to Excel', failure, event);
  }
}

export async function exportDataGridToCsv(event: ExportEvent): Promise<void> {
  try {
    const { columns, items } = await event.component.contentToExport(event.selectedRowsOnly);
    const rows = items.map((item) => columns.map((column) => toCsvText(column, valueOf(column, item))));
    const text = [columns.map((column) => toHarmless(captionOf(column))), ...rows]
      .map((row) => row.map(quote).join(','))
      .join('\r\n');
    // The byte order mark in front makes spreadsheets read the text as UTF-8.
    saveFile(`\uFEFF${text}`, 'text/csv;charset=utf-8', `${event.fileName ?? 'DataGrid'}.csv`);
  } catch (failure) {
    console.error('Error exporting datagrid to CSV', failure, event);
  }
}

function toExcelCell(column: GridColumn, value: unknown) {
  const align = 'left' as const;
  if (column.dataType === 'boolean' && column.trueText) return { value: textOf(column, Boolean(value)), align };
  if (typeof value === 'boolean') return { value, align };
  if (typeof value === 'number' && !column.lookup) return { value, align };
  if (value instanceof Date) {
    const format = column.dataType === 'datetime' ? 'mm/dd/yyyy hh:mm' : 'mm/dd/yyyy';
    return { value: toSheetTime(value), align, format };
  }
  return { value: textOf(column, value), align };
}

/** Shifts a date so that the file shows local time: spreadsheets know no time zones, and the library writes UTC. */
function toSheetTime(date: Date): Date {
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
}

function toCsvText(column: GridColumn, value: unknown): string {
  const isPlain = (typeof value === 'number' || typeof value === 'boolean') && !column.lookup && !isDateColumn(column);
  return isPlain ? String(value) : toHarmless(textOf(column, value));
}

/**
 * Keeps spreadsheets from running a text as a formula: patients type some of the texts. Phone numbers stay as they are.
 */
function toHarmless(text: string): string {
  return /^[=+\-@]/.test(text) && !/^[+-][\d\s().,-]*$/.test(text) ? `'${text}` : text;
}

function quote(text: string): string {
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

function saveFile(content: BlobPart, type: string, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([content], { type }));
  link.download = name;
  link.click();
  // Frees the file a minute later, because the browser reads it only after the click.
  setTimeout(() => {
    URL.revokeObjectURL(link.href);
  }, 60_000);
}
