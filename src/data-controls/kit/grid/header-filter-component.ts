/*
 * Draws a button in a column's header that opens a searchable list of checkboxes, one for each
 * distinct text of the column, and turns the ticked ones into an 'anyof' condition of the grid.
 * Opening asks the grid for a new source, whose items are reduced to distinct texts and then
 * narrowed by the search. The ticks are not kept here: they are read back from the grid's 'header'
 * filter, and a click on a checkbox does nothing but write that filter.
 */
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { funnel, funnelOutline } from 'ionicons/icons';
import { DataSource } from '../data-source';
import { PopupDirective } from '../popup-directive';
import type { Grid } from './grid';
import { captionOf, columnId, type GridColumn, textOf, valueOf } from './grid-column';

/** A menu of a column's values, to filter by some of them. */
@Component({
  selector: 'kpt-header-filter',
  imports: [IonIcon, PopupDirective],
  template: `
    <button
      #button
      type="button"
      class="kpt-icon-button"
      [class.on]="chosen().length > 0"
      [attr.aria-label]="'Filter ' + caption() + ' by its values'"
      [attr.aria-expanded]="isOpen()"
      (click)="open()"
    >
      <ion-icon [icon]="chosen().length > 0 ? icons.funnel : icons.funnelOutline" aria-hidden="true" />
    </button>
    <div class="kpt-choices" [kptPopup]="button" [(isOpen)]="isOpen" [options]="{ minWidth: 240, maxHeight: 360 }">
      @if (isOpen()) {
        <input type="search" placeholder="Search" aria-label="Search values" (input)="search($event)" />
        @if (source()?.failure()) {
          <p>The values didn't load. <button type="button" class="kpt-link" (click)="open()">Try again</button></p>
        } @else {
          @for (value of shown(); track value.text) {
            <label
              ><input type="checkbox" [checked]="isChosen(value.text)" (change)="toggle(value)" />
              {{ value.text || '(Blanks)' }}</label
            >
          } @empty {
            <p>{{ source()?.isLoading() ? 'Loading…' : 'No values' }}</p>
          }
        }
      }
    </div>
  `,
})
export class HeaderFilterComponent {
  readonly grid = input.required<Grid>();
  readonly column = input.required<GridColumn>();

  protected readonly isOpen = signal(false);
  protected readonly source = signal<DataSource | null>(null);
  protected readonly caption = computed(() => captionOf(this.column()));
  /**
   * Index 2 is the value part of the condition that toggle() sets. Without such a filter the list
   * is empty and the button shows its outline icon.
   */
  protected readonly chosen = computed(
    () => (this.grid().filterOf(this.column(), 'header')?.[2] ?? []) as readonly unknown[],
  );
  private readonly sought = signal('');
  /** The column's values. Those that look the same in the cells are listed once. */
  private readonly values = computed(() => {
    const column = this.column();
    const values = new Map<string, unknown>();
    for (const item of this.source()?.items() ?? []) {
      const value = valueOf(column, item);
      const text = textOf(column, value);
      // The first value stands for all that share its text. This keeps the texts unique, as the
      // template tracks its rows by them.
      if (!values.has(text)) values.set(text, value);
    }
    return [...values].map(([text, value]) => ({ text, value }));
  });
  /**
   * An empty search keeps everything. The limit of 500 comes after the search, so a value beyond
   * it can still be found by typing.
   */
  protected readonly shown = computed(() => {
    const sought = this.sought().toLowerCase();
    return this.values()
      .filter(({ text }) => text.toLowerCase().includes(sought))
      .slice(0, 500);
  });
  protected readonly icons = { funnel, funnelOutline };

  constructor() {
    // Each source belongs to this component: open() disposes of the former one, and this of the
    // last.
    inject(DestroyRef).onDestroy(() => this.source()?.dispose());
  }

  protected open(): void {
    this.source()?.dispose();
    this.source.set(this.grid().valuesOf(this.column()));
    this.sought.set('');
    this.isOpen.set(true);
  }

  protected search({ target }: Event): void {
    this.sought.set((target as HTMLInputElement).value);
  }

  /**
   * Compares texts, as the list does, so that an equal value held in another object still counts
   * as chosen.
   */
  protected isChosen(text: string): boolean {
    return this.chosen().some((value) => textOf(this.column(), value) === text);
  }

  /**
   * Unticking removes all chosen values with this text. If none is left, the filter becomes null,
   * because an 'anyof' with an empty list would match nothing: with only 'Hue' chosen, toggling
   * 'Hue' takes the filter away.
   */
  protected toggle({ text, value }: { text: string; value: unknown }): void {
    const column = this.column();
    const values = this.isChosen(text)
      ? this.chosen().filter((one) => textOf(column, one) !== text)
      : [...this.chosen(), value];
    this.grid().setFilter(column, 'header', values.length > 0 ? [columnId(column), 'anyof', values] : null);
  }
}
