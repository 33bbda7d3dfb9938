import { Combobox } from '@angular/aria/combobox';
import { Component, computed, input, output, type TemplateRef } from '@angular/core';
import { type Attributes, AttributesDirective } from '../../attributes-directive';
import { ItemComponent } from '../../item-component';
import type { KitEvent } from '../../kit-event';
import { KitIconComponent } from '../../kit-icon-component';
import { asText } from '../../read-field';
import type { EditorType } from '../editor-type';
import { ChoicePart } from './choice-part';
import { OptionsComponent } from './options-component';

/** One item of a list. A lookup is the same with a heading above its list. */
@Component({
  selector: 'kpt-select-part',
  imports: [AttributesDirective, Combobox, ItemComponent, KitIconComponent, OptionsComponent],
  templateUrl: './select-box-part.html',
})
export class SelectBoxPart extends ChoicePart {
  readonly editorType = input<EditorType>();
  readonly searchEnabled = input(true);
  readonly acceptCustomValue = input(false);
  /** The browser's events that take a text of one's own: with "input" or "keyup" every letter does. */
  readonly selectorValueChangeEvent = input('change');
  readonly maxLength = input<number | null>(null);
  readonly stylingMode = input('outlined');
  readonly showClearButton = input(false);
  readonly showDropDownButton = input(true);
  readonly fieldTemplate = input<TemplateRef<unknown> | null>(null);

  readonly customItemCreated = output<KitEvent>();

  protected readonly shownText = computed(() => {
    const [key] = this.keys();
    return key === undefined ? '' : this.nameOf(key) || (this.acceptCustomValue() ? asText(key) : '');
  });
  protected override readonly takesText = computed(() => this.acceptCustomValue() && this.text() !== this.shownText());
  protected readonly isLookup = computed(() => this.editorType() === 'dx-lookup');
  protected readonly isDisabled = computed(() => this.disabled() || (this.isLookup() && this.readOnly()));
  protected readonly hasClearButton = computed(() => this.isLookup() || this.showClearButton());
  protected readonly hasDropDownButton = computed(() => this.showDropDownButton());
  protected readonly heading = computed(() => (this.isLookup() ? this.label() : ''));
  protected override readonly attributes = computed<Attributes>(() => ({
    autocomplete: 'chrome-off', // browsers fill in fields that only say "off"
    maxlength: this.maxLength(),
    ...this.spoken(),
    ...this.inputAttr(),
  }));
  /** The chosen item, where the host draws the field. */
  protected readonly drawn = computed(() => {
    const isAtRest = this.fieldTemplate() && this.keys().length > 0 && this.text() === this.shownText();
    return isAtRest ? (this.findItem(this.keys()[0]) ?? null) : null;
  });

  /** Enter chooses from the list, unless a text of one's own was typed. */
  protected enter(event: Event): void {
    if (!this.takesText() || this.hasMoved()) return;
    this.takeText(this.text(), event);
    this.close();
  }

  protected override type(text: string): void {
    super.type(text);
    if (/input|keyup/.test(this.selectorValueChangeEvent())) this.takeText(text);
  }

  /** A field that was emptied has no value; other texts count where the host accepts them. */
  protected override takeText(text: string, event?: Event): void {
    if (text && !this.acceptCustomValue()) return;
    if (text) this.customItemCreated.emit({ ...this.about(event), value: text });
    this.write(text || null, event);
  }
}
