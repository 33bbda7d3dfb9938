/*
 * Draws a table row with a filter field under each column that can be filtered, and beside it, for
 * most types, a choice of comparison. The grid holds the filters; this class only remembers
 * comparisons that have no value yet. A typed value and a changed comparison both end in `filter`,
 * which sets or clears the column's row filter.
 */
import { Component, input } from '@angular/core';
import type { Operation } from '../query';
import type { Grid } from './grid';
import { captionOf, columnId, type GridColumn, hasValues, isDateColumn } from './grid-column';
import { GridFieldComponent } from './grid-field-component';
import { defaultOperation, operations } from './grid-filters';

const signs: Readonly<Record<string, string>> = {
  contains: '⊃',
  notcontains: '⊅',
  startswith: 'a…',
  endswith: '…a',
  '=': '=',
  '<>': '≠',
  '<': '<',
  '>': '>',
  '<=': '≤',
  '>=': '≥',
};
const forTexts: readonly string[] = ['contains', 'notcontains', 'startswith', 'endswith', '=', '<>'];
const forNumbers: readonly string[] = ['=', '<>', '<', '>', '<=', '>='];

@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- a table takes no other element around its cells
  selector: 'tr[kptFilterRow]',
  imports: [GridFieldComponent],
  template: `
    @for (tool of grid().tools(); track tool) {
      <td class="tool"></td>
    }
    @for (column of columns(); track columnId(column)) {
      <td>
        @if (column.allowFiltering !== false && hasValues(column)) {
          <span class="filter">
            @if (choicesFor(column); as choices) {
              <select [attr.aria-label]="'How to compare ' + captionOf(column)" (change)="compare(column, $event)">
                @for (operation of choices; track operation[0]) {
                  <option [value]="operation[0]" [selected]="operation[0] === operationOf(column)">
                    {{ signs[operation[0]] }}&ensp;{{ operation[1] }}
                  </option>
                }
              </select>
            }
            <kpt-grid-field
              place="filterRow"
              [grid]="grid()"
              [column]="column"
              [value]="grid().filterOf(column, 'row')?.[2] ?? null"
              (valueChange)="filter(column, operationOf(column), $event)"
            />
          </span>
        }
      </td>
    }
    @if (grid().hasCommands()) {
      <td class="commands"></td>
    }
  `,
})
export class FilterRowComponent {
  readonly grid = input.required<Grid>();
  readonly columns = input.required<readonly GridColumn[]>();

  protected readonly captionOf = captionOf;
  protected readonly columnId = columnId;
  protected readonly hasValues = hasValues;
  protected readonly signs = signs;
  /** Comparisons chosen before a value was typed. */
  private readonly chosen = new Map<string, Operation>();

  /**
   * The filter in force comes first, then a comparison picked here, then the column's own setting,
   * then the default for the column.
   */
  protected operationOf(column: GridColumn): Operation {
    return (
      this.grid().filterOf(column, 'row')?.[1] ??
      this.chosen.get(columnId(column)) ??
      column.selectedFilterOperation ??
      defaultOperation(column)
    );
  }

  protected choicesFor(column: GridColumn): readonly (readonly [string, string])[] | null {
    // Null leaves out the select. The lookup is checked first, so a number column with a lookup
    // offers no comparisons either.
    if (column.lookup || column.dataType === 'boolean') return null;
    const names = isDateColumn(column) || column.dataType === 'number' ? forNumbers : forTexts;
    // The order of the choices is that of `operations`, not of `names`.
    return Object.entries(operations).filter(([name]) => names.includes(name));
  }

  protected compare(column: GridColumn, event: Event): void {
    const operation = (event.target as HTMLSelectElement).value as Operation;
    // Without a value no filter is set that could hold the comparison. If ">" is picked for
    // "price" and 5 typed later, `operationOf` finds ">" here, and the filter becomes price > 5.
    this.chosen.set(columnId(column), operation);
    this.filter(column, operation, this.grid().filterOf(column, 'row')?.[2]);
  }

  protected filter(column: GridColumn, operation: Operation, value: unknown): void {
    // Zero and false are values to filter by, so a plain test for falsy values would lose them.
    const isEmpty = value === null || value === undefined || value === '';
    this.grid().setFilter(column, 'row', isEmpty ? null : [columnId(column), operation, value]);
  }
}
