/*
 * Draws the first rows of a list and, below them, a foldable part with the rest and its button.
 * The parent supplies the items and the row's look through `RowDirective`; `FoldingListComponent`
 * splits the items and stamps the template for each. The rest is drawn after the first unfolding,
 * bit by bit, and stays drawn when folded again.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  contentChild,
  Directive,
  inject,
  input,
  linkedSignal,
  model,
  TemplateRef,
} from '@angular/core';
import { drawnInSteps } from '../pages/drawn-in-steps';
import { ShowLessMoreButtonComponent } from './show-less-more-button-component';

interface RowContext<T> {
  readonly $implicit: T;
}

/** How a folding list draws a row: `*kptRow="let card of cards()"`. */
@Directive({ selector: '[kptRow]' })
export class RowDirective<T> {
  /**
   * Gets what follows `of` in the `*kptRow` expression.
   */
  readonly kptRowOf = input.required<readonly T[]>();
  /**
   * The directive creates no view itself; the list does, for each row.
   */
  readonly template = inject<TemplateRef<RowContext<T>>>(TemplateRef);

  /** Lets the compiler know what `let` holds. */
  static ngTemplateContextGuard<T>(_: RowDirective<T>, context: unknown): context is RowContext<T> {
    // Matters for type checking: it gives `let card` the items' type.
    return !!context;
  }
}

/** The first rows of a list, and a button that unfolds the rest. */
@Component({
  selector: 'kpt-folding-list',
  imports: [NgTemplateOutlet, ShowLessMoreButtonComponent],
  template: `
    @for (item of first(); track $index) {
      <ng-container [ngTemplateOutlet]="row().template" [ngTemplateOutletContext]="{ $implicit: item }" />
    }
    @if (rest().length > 0) {
      <div class="fold" [class.open]="isExpanded()">
        <div>
          @for (item of drawnRest(); track $index) {
            <ng-container [ngTemplateOutlet]="row().template" [ngTemplateOutletContext]="{ $implicit: item }" />
          }
        </div>
      </div>
      <kpt-show-less-more-button
        [condition]="true"
        [isExpanded]="isExpanded()"
        (toggleItem)="isExpanded.set(!isExpanded())"
      />
    }
  `,
})
export class FoldingListComponent {
  readonly maxLengthForShortView = input.required<number>();
  readonly isExpanded = model(false);
  /** Whether the list was ever unfolded. Before that the rest isn't drawn. */
  private readonly isWanted = linkedSignal<boolean, boolean>({
    source: this.isExpanded,
    // Once true it stays true: folded, unfolded, folded gives false, true, true. Otherwise the
    // rows would vanish at the moment of folding.
    computation: (isExpanded, previous) => isExpanded || !!previous?.value,
  });
  protected readonly row = contentChild.required<RowDirective<unknown>>(RowDirective);
  protected readonly first = computed(() => this.row().kptRowOf().slice(0, this.maxLengthForShortView()));
  /**
   * With 12 items and a limit of 5, `first` has 5 and this has 7. With 5 items or fewer it is
   * empty, and the button isn't shown.
   */
  protected readonly rest = computed(() => this.row().kptRowOf().slice(this.maxLengthForShortView()));
  private readonly unfolded = computed(() => (this.isWanted() ? this.rest() : []));
  /**
   * Bounds how many of the unfolded rows `drawnRest` passes on, so a long list needn't be drawn in
   * one go.
   */
  private readonly drawn = drawnInSteps(() => this.unfolded().length, { first: 10, step: 10 });
  protected readonly drawnRest = computed(() => this.unfolded().slice(0, this.drawn()));
}
