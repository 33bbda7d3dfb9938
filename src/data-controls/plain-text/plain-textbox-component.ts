/*
 * Shows a value in a text box that is both read-only and disabled. The value is shown as it is,
 * or, with a data source, looked up there first. Value, source and both expressions are signals,
 * so a source that arrives later updates the text.
 */
import { Component, computed, input } from '@angular/core';
import { TextBoxPart } from '../kit/editor/kinds/text-box-part';
import { asText, type FieldPath, readField } from '../kit/read-field';
import { PlainField } from './plain-field';

/** With a data source, the value is a key, and its item's name is shown. */
@Component({
  selector: 'kpt-plain-textbox',
  imports: [TextBoxPart],
  template: `
    <div class="tarnel-form-group field">
      @if (renderLabel()) {
        <label class="tarnel-control-label" for="Id">{{ label() }}</label>
      }
      <kpt-text-box
        [class]="controlClassName()"
        [label]="label()"
        [value]="text()"
        [mode]="mode() ?? 'text'"
        [hint]="hint() ?? ''"
        [mask]="mask() ?? null"
        [readOnly]="true"
        [disabled]="true"
      />
    </div>
  `,
})
export class PlainTextboxComponent extends PlainField {
  readonly dataField = input<unknown>();
  readonly mode = input<string>();
  readonly mask = input<string | null>();
  readonly hint = input<string>();
  readonly dataSource = input<readonly unknown[] | null>(null);
  readonly valueExpr = input<FieldPath>('key');
  readonly displayExpr = input<FieldPath>('name');

  protected readonly text = computed(() => {
    const key = this.dataField();
    // Any falsy result, 0 and false included, is replaced by an empty string. A falsy key also
    // skips the lookup.
    return asText((this.dataSource() && key ? this.getDataFieldValueFromDataSource(key) : key) || '');
  });

  getDataFieldValueFromDataSource(key: unknown): unknown {
    // Compares strictly, so a key of '3' doesn't find an item whose key is 3. With duplicate keys
    // the first item wins.
    const item = this.dataSource()?.find((one) => readField(one, this.valueExpr()) === key);
    // Undefined if no item matches, which `text` turns into an empty box instead of showing the
    // bare key.
    return item && readField(item, this.displayExpr());
  }
}
