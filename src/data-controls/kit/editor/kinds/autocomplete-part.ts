/*
 * Makes the typed text itself the value, with the list below only offering suggestions. It reuses
 * the template and the search of the select box, but reports a change on each letter instead of
 * waiting for Enter or for the focus to leave. Rows are shown by their key field, so the text in
 * the list is the same as the value it gives.
 */
import { Combobox } from '@angular/aria/combobox';
import { Component, computed } from '@angular/core';
import { AttributesDirective } from '../../attributes-directive';
import { ItemComponent } from '../../item-component';
import { KitIconComponent } from '../../kit-icon-component';
import type { Query } from '../../query';
import { asText, type FieldPath } from '../../read-field';
import { OptionsComponent } from './options-component';
import { SelectBoxPart } from './select-box-part';

@Component({
  selector: 'kpt-autocomplete',
  imports: [AttributesDirective, Combobox, ItemComponent, KitIconComponent, OptionsComponent],
  templateUrl: './select-box-part.html',
})
export class AutocompletePart extends SelectBoxPart {
  protected override readonly textField = computed<FieldPath>(() => this.keyField());
  protected override readonly shownText = computed(() => asText(this.value()));
  /**
   * Also makes the first arrow key choose the first row instead of moving past it, see `beforeKey`
   * in `ChoicePart`.
   */
  protected override readonly takesText = computed(() => true);
  protected override readonly isDisabled = this.isOff;
  protected override readonly hasClearButton = computed(() => true);
  protected override readonly hasDropDownButton = computed(() => false);
  protected override readonly emptyText = computed(() => '');

  protected override order(): Partial<Query> {
    // `pageSize` may be text from an attribute: '25' becomes 25.
    return { take: Number(this.pageSize()) };
  }

  protected override open(): void {
    // Nothing to do: `type` opens the list with the first letter.
  }

  protected override type(text: string): void {
    super.type(text);
    this.tellChange(text);
  }

  protected override takeText(): void {
    // Nothing to do: `type` has reported each letter.
  }
}
