/*
 * Lets the user turn pages and choose how many rows a page has. It keeps no state: the grid's
 * signals supply the numbers and its methods take the changes. Page indexes start at 0, so the
 * text adds 1.
 */
import { Component, computed, input } from '@angular/core';
import type { Grid } from './grid';

const sizes = [5, 15, 50, 100];

@Component({
  selector: 'kpt-grid-pager',
  template: `
    <label
      >Rows per page
      <select (change)="resize($event)">
        @for (size of allowedSizes(); track size) {
          <option [value]="size" [selected]="size === grid().pageSize()">{{ size }}</option>
        }
      </select></label
    >
    <span role="status">
      Page {{ grid().pageIndex() + 1 }} of {{ grid().pageCount() }} ({{ grid().source().totalCount() }} items)
    </span>
    <button
      type="button"
      class="kpt-link"
      [disabled]="grid().pageIndex() === 0"
      (click)="grid().setPage(grid().pageIndex() - 1)"
    >
      Previous
    </button>
    <button
      type="button"
      class="kpt-link"
      [disabled]="grid().pageIndex() + 1 >= grid().pageCount()"
      (click)="grid().setPage(grid().pageIndex() + 1)"
    >
      Next
    </button>
  `,
})
export class GridPagerComponent {
  readonly grid = input.required<Grid>();
  /**
   * The size from the settings is offered too, without a duplicate: 20 gives 5, 15, 20, 50, 100.
   * The compare function is needed because `sort` orders numbers as text by default.
   */
  protected readonly allowedSizes = computed(() =>
    [...new Set([...sizes, this.grid().settings().pageSize])].sort((a, b) => a - b),
  );

  protected resize(event: Event): void {
    // A DOM select reports its value as text, so it's turned back into a number.
    this.grid().setPageSize(Number((event.target as HTMLSelectElement).value));
  }
}
