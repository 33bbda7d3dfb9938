/*
 * Shows the input that suits a column's type and passes what is entered on to its parent; the
 * value itself stays with the parent and comes back through `value`. On init the grid tells the
 * host about the field, and the answer decides whether it is fixed for good. While the row is
 * being saved the field only waits: it keeps its value and can still hold the focus. After
 * rendering, a field in a data row may take the focus.
 */
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import { DateBoxPart } from '../editor/kinds/date-box-part';
import { NumberBoxPart } from '../editor/kinds/number-box-part';
import { TextBoxPart } from '../editor/kinds/text-box-part';
import { focusField } from '../focus-field';
import type { KitEvent } from '../kit-event';
import { readField } from '../read-field';
import type { Grid } from './grid';
import { captionOf, columnId, datePattern, type GridColumn, isDateColumn, textOf } from './grid-column';

/** The field of a column: in an edited cell, or in the filter row. */
@Component({
  selector: 'kpt-grid-field',
  imports: [DateBoxPart, NumberBoxPart, TextBoxPart],
  host: { '[class.waiting]': 'isWaiting()', '[class.fixed]': 'isFixed()' },
  template: `
    @switch (kind()) {
      @case ('choice') {
        <select [attr.aria-label]="label()" [disabled]="isFixed()" (change)="choose($event)">
          @for (option of options(); track $index) {
            <option [value]="$index" [selected]="option.value === (value() ?? null)">{{ option.text }}</option>
          }
        </select>
      }
      @case ('number') {
        <kpt-number-box
          [value]="value()"
          [label]="label()"
          [disabled]="isFixed()"
          [readOnly]="isWaiting()"
          [showSpinButtons]="false"
          (changed)="tell($event)"
          (chosen)="tell($event)"
        />
      }
      @case ('date') {
        <kpt-date-box
          [value]="value()"
          [label]="label()"
          [disabled]="isFixed()"
          [readOnly]="isWaiting()"
          [type]="column().dataType === 'datetime' ? 'datetime' : 'date'"
          [dateBoxDisplayFormat]="pattern()"
          [showClearButton]="true"
          (changed)="tell($event)"
          (chosen)="tell($event)"
          (refused)="refused.emit($event ?? '')"
        />
      }
      @default {
        <kpt-text-box
          [value]="value()"
          [label]="label()"
          [disabled]="isFixed()"
          [readOnly]="isWaiting()"
          (changed)="tell($event)"
        />
      }
    }
  `,
})
export class GridFieldComponent implements OnInit {
  readonly grid = input.required<Grid>();
  readonly column = input.required<GridColumn>();
  readonly place = input.required<'dataRow' | 'filterRow'>();
  readonly value = input<unknown>();
  readonly valueChange = output<unknown>();
  /** Why the typed text is no valid value; empty once it is. */
  readonly refused = output<string>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Set once on init from the host's answer; the template disables the input then and marks the
   * element with the class `fixed`.
   */
  protected readonly isFixed = signal(false);
  /** Whether the field's row is being saved. */
  protected readonly isWaiting = computed(() => this.place() === 'dataRow' && this.grid().editing.isSaving());
  protected readonly label = computed(
    () => `${this.place() === 'filterRow' ? 'Filter ' : ''}${captionOf(this.column())}`,
  );
  protected readonly pattern = computed(() => datePattern(this.column()));
  /**
   * A lookup wins over the data type, so a number column with a lookup gets a list. Text columns,
   * and those without a data type, fall through to the text box of the template.
   */
  protected readonly kind = computed(() => {
    const column = this.column();
    if (column.lookup || column.dataType === 'boolean') return 'choice';
    return isDateColumn(column) ? 'date' : column.dataType;
  });
  /**
   * The first option stands for no value: in the filter row it lifts the filter, in a data row it
   * empties the cell. A boolean column thus gets three options: none, true and false.
   */
  protected readonly options = computed(() => {
    const column = this.column();
    const values = column.lookup
      ? column.lookup.dataSource.map((item) => readField(item, column.lookup?.valueExpr ?? 'this'))
      : [true, false];
    const none = { value: null, text: this.place() === 'filterRow' ? '(All)' : '' };
    return [none, ...values.map((value) => ({ value, text: textOf(column, value) }))];
  });

  constructor() {
    afterNextRender(() => {
      // Of all the fields in a row, just the first one that isn't fixed takes the focus, and only
      // if no other field has it. This has to wait for rendering, since it looks for the class
      // `fixed` and for the neighbouring fields in the page.
      const row = this.element.closest('tr');
      const isFirst = row?.querySelector('kpt-grid-field:not(.fixed)') === this.element;
      const isFree = !row?.querySelector('kpt-grid-field :focus');
      if (this.place() === 'dataRow' && isFirst && isFree) void focusField(this.element);
    });
  }

  /** Lets the host change each field before it is shown. */
  ngOnInit(): void {
    // Required inputs can't be read in the constructor yet, so the host is told here.
    const event = this.grid().tell('editorPreparing', {
      parentType: this.place(),
      dataField: columnId(this.column()),
      value: this.value(),
      disabled: false,
      // Goes out like typed input, so a value set by the host takes the same way through the
      // parent.
      setValue: (value: unknown) => {
        this.valueChange.emit(value);
      },
    });
    // Read back from the same record, which the host may have changed during `tell`.
    this.isFixed.set(Boolean(event['disabled']) || event.cancel === true);
    this.refused.emit(''); // clears the error of the field that stood here before
  }

  protected tell({ value }: KitEvent): void {
    this.valueChange.emit(value);
  }

  /** Keeps the value while the row is saved: disabling a list would lose the focus. */
  protected choose({ target }: Event): void {
    // The list's options carry indexes, not values: a DOM option holds only text, while the index
    // leads back to the real key, boolean or null. While the row is being saved the choice is
    // undone by selecting the index of the current value again.
    const [list, options] = [target as HTMLSelectElement, this.options()];
    if (this.isWaiting()) list.selectedIndex = options.findIndex(({ value }) => value === (this.value() ?? null));
    else this.valueChange.emit(options[list.selectedIndex]?.value);
  }
}
