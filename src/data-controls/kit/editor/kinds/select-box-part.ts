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

/** Chooses one item of a list. As a lookup it has a heading above the list. */
@Component({
  selector: 'kpt-select-part',
  imports: [AttributesDirective, Combobox, ItemComponent, KitIconComponent, OptionsComponent],
  templateUrl: './select-box-part.html',
})
export class SelectBoxPart extends ChoicePart {
  readonly editorType = input<EditorType>();
  readonly searchEnabled = input(true);
  readonly acceptCustomValue = input(false);
  /**
   * On which browser events a typed text that isn't in the list becomes the value: with "input" or "keyup" on every
   * letter.
   */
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
    autocomplete: 'chrome-off', // browsers ignore a plain "off" and fill the field in
    maxlength: this.maxLength(),
    ...this.spoken(),
    ...this.inputAttr(),
  }));
  /** The chosen item, if the host's template is to draw it in the field. */
  protected readonly drawn = computed(() => {
    const isAtRest = this.fieldTemplate() && this.keys().length > 0 && this.text() === this.shownText();
    return isAtRest ? (this.findItem(this.keys()[0]) ?? null) : null;
  });

  /** Takes a typed text that isn't in the list; rows are chosen by the list itself. */
  protected enter(event: Event): void {
    if (!this.takesText() || this.hasMoved()) return;
    this.takeText(this.text(), event);
    this.close();
  }

  protected override type(text: string): void {
    super.type(text);
    if (/input|keyup/.test(this.selectorValueChangeEvent())) this.takeText(text);
  }

  /** An emptied field becomes null. Any other text needs `acceptCustomValue`. */
  protected override takeText(text: string, event?: Event): void {
    if (text && !this.acceptCustomValue()) return;
    if (text) this.customItemCreated.emit({ ...this.about(event), value: text });
    this.write(text || null, event);
  }
}
