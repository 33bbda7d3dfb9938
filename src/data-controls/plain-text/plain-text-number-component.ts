/*
 * Shows a value in a number box that is both read-only and disabled. The value may come as text
 * and is converted before the box formats it.
 */
import { Component, computed, input } from '@angular/core';
import { NumberBoxPart } from '../kit/editor/kinds/number-box-part';
import type { NumberFormat } from '../kit/format-number';
import { PlainField } from './plain-field';

@Component({
  selector: 'kpt-plain-text-number',
  imports: [NumberBoxPart],
  template: `
    <div class="tarnel-form-group field">
      @if (renderLabel()) {
        <label class="tarnel-control-label" for="Id">{{ label() }}</label>
      }
      <kpt-number-box
        [class]="controlClassName()"
        [label]="label()"
        [value]="number()"
        [format]="format()"
        [readOnly]="true"
        [disabled]="true"
      />
    </div>
  `,
})
export class PlainTextNumberComponent extends PlainField {
  readonly dataField = input<unknown>();
  readonly format = input<NumberFormat>(null);

  protected readonly number = computed(() => {
    const value = this.dataField();
    // `Number('')` would be 0, so a missing value is sorted out first and stays null. A real 0 is
    // kept, and '12.5' becomes 12.5.
    return value === null || value === undefined || value === '' ? null : Number(value);
  });
}
