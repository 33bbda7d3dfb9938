import { Combobox } from '@angular/aria/combobox';
import { Component, computed, effect, input, linkedSignal, output, type TemplateRef, untracked } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { type Attributes, AttributesDirective } from '../../attributes-directive';
import { ButtonComponent } from '../../button-component';
import { without } from '../../identify';
import { ItemComponent } from '../../item-component';
import type { KitEvent } from '../../kit-event';
import { KitIconComponent } from '../../kit-icon-component';
import { asText, readField } from '../../read-field';
import { ChoicePart } from './choice-part';
import type { Row } from './items-part';
import { OptionsComponent } from './options-component';

@Component({
  selector: 'kpt-tag-box',
  imports: [
    AttributesDirective,
    ButtonComponent,
    Combobox,
    IonCheckbox,
    ItemComponent,
    KitIconComponent,
    OptionsComponent,
  ],
  templateUrl: './tag-box-part.html',
})
export class TagBoxPart extends ChoicePart {
  readonly searchEnabled = input(true);
  readonly acceptCustomValue = input(false);
  readonly applyValueMode = input<'useButtons' | 'instantly'>('useButtons');
  readonly maxDisplayedTags = input(10);
  readonly multiline = input(true);
  readonly selectAllMode = input<'allPages' | 'page'>('allPages');
  readonly showMultiTagOnly = input(false);
  readonly showSelectionControls = input(true);
  readonly showClearButton = input(false);
  readonly showDropDownButton = input(true);
  readonly openOnFieldClickNonDateBox = input(true);
  readonly tagBoxFocusOnValueChange = input(true);
  readonly hideOnOutsideClick = input(false);
  readonly stylingMode = input('outlined');
  readonly tagTemplate = input<TemplateRef<unknown> | null>(null);

  readonly emitOpened = output<KitEvent>();
  readonly emitClosed = output<KitEvent>();
  readonly customItemCreated = output<KitEvent>();

  protected readonly shownText = () => '';
  protected override readonly takesText = computed(() => this.acceptCustomValue() && this.text() !== '');
  protected readonly needsConfirmation = computed(() => this.applyValueMode() === 'useButtons');
  /** Keeps the list open on a click beside it while ticked items aren't confirmed. */
  protected override readonly staysOpen = computed(() => this.needsConfirmation() && !this.hideOnOutsideClick());
  /**
   * How many tags are shown. If there are more than `maxDisplayedTags`, the last place is for the number of the others.
   */
  private readonly room = computed(() => {
    if (this.keys().length <= this.maxDisplayedTags()) return this.keys().length;
    return this.showMultiTagOnly() ? 0 : this.maxDisplayedTags() - 1;
  });
  /** The tags' names, for screen readers. */
  protected override readonly attributes = computed<Attributes>(() => ({
    'aria-description':
      this.keys().length > 0
        ? this.keys()
            .map((key) => this.nameOf(key))
            .join(', ')
        : null,
    ...this.spoken(),
    ...this.inputAttr(),
  }));
  protected readonly tags = computed(() =>
    this.keys()
      .slice(0, this.room())
      .map((key) => ({ key, item: this.findItem(key), text: this.nameOf(key) || asText(key) })),
  );
  protected readonly sum = computed(() => {
    const missing = this.keys().length - this.room();
    return missing > 0 ? `${String(missing)} ${this.room() > 0 ? 'more' : 'selected'}` : '';
  });
  /** The keys ticked in the list, perhaps not yet confirmed. */
  protected readonly ticked = linkedSignal(() => {
    this.isOpen();
    return this.keys();
  });
  protected readonly isAllTicked = computed(
    () => !this.dxDataSource().hasMore() && without(keysOf(this.rows()), this.ticked()).length === 0,
  );

  constructor() {
    super();
    let wasOpen = false;
    effect(() => {
      const isOpen = this.isOpen();
      if (isOpen === wasOpen) return;
      wasOpen = isOpen;
      untracked(() => {
        (isOpen ? this.emitOpened : this.emitClosed).emit(this.about());
      });
    });
  }

  /** Called with all ticked rows of the list. Chosen items on pages that aren't loaded stay chosen. */
  protected tick(rows: readonly Row[]): void {
    this.remember(...rows.map(({ item }) => item));
    const picked = keysOf(rows);
    const unticked = without(keysOf(this.rows()), picked);
    const kept = without(this.ticked(), unticked);
    this.takeTicks([...kept, ...without(picked, kept)]);
  }

  protected tickAll(isOn: boolean): void {
    const source = this.dxDataSource();
    const query = source.query();
    const everything = { ...query, skip: 0, ...(this.selectAllMode() === 'allPages' && { take: Infinity }) };
    source.store.load(everything).subscribe({
      next: ({ data }) => {
        if (source.query() !== query || !this.isOpen()) return; // the list has changed since
        const items = data.filter((item) => (item as { disabled?: boolean } | null)?.disabled !== true);
        const keys = items.map((item) => readField(item, this.keyField()));
        this.remember(...items);
        this.takeTicks([...without(this.ticked(), keys), ...(isOn ? keys : [])]);
      },
      error: (failure: unknown) => {
        source.fail(failure);
      },
    });
  }

  protected apply(): void {
    this.write(this.ticked());
    this.close();
  }

  protected remove(keys: readonly unknown[], event: Event): void {
    this.catchUp();
    if (keys.length > 0) this.write(without(this.keys(), keys), event);
  }

  /** Removes the last tag on Backspace in an empty field, but not while the key is held down to delete text. */
  protected removeLast(event: Event): void {
    if (!this.text() && !(event as KeyboardEvent).repeat) this.remove(this.keys().slice(-1), event);
  }

  /** Takes a typed text that isn't in the list; rows are ticked by the list itself. */
  protected enter(event: Event): void {
    if (this.takesText() && !this.hasMoved()) this.takeText(this.text(), event);
  }

  protected override takeText(text: string, event: Event): void {
    if (!this.acceptCustomValue() || !text) return;
    this.customItemCreated.emit({ ...this.about(event), value: text });
    this.write([...this.keys(), text], event);
    this.close();
  }

  protected override write(value: readonly unknown[] | null, event?: Event): void {
    const record = { ...this.about(event), value: this.withoutHidden(value ?? []), previousValue: this.value() };
    this.chosen.emit(record);
    this.selectionChanged.emit(record);
    if (this.tagBoxFocusOnValueChange() && event?.type !== 'focusout') this.focus();
  }

  private takeTicks(keys: readonly unknown[]): void {
    this.ticked.set(keys);
    if (!this.needsConfirmation()) this.write(keys);
  }

  /** Keeps only the keys of items whose `visible` is true, if all items of the host's list have that property. */
  private withoutHidden(keys: readonly unknown[]): readonly unknown[] {
    const items = this.dataSource();
    if (this.valueExpr() === 'this' || !isArrayOfObjectsWithVisibleProperty(items)) return keys;
    const visible = items.filter((item) => item.visible).map((item) => readField(item, this.valueExpr()));
    return without(keys, without(keys, visible));
  }
}

function keysOf(rows: readonly Row[]): unknown[] {
  return rows.map(({ key }) => key);
}

function isArrayOfObjectsWithVisibleProperty(
  items: readonly unknown[] | undefined,
): items is readonly { visible: unknown }[] {
  return Boolean(
    items?.length && items.every((item) => typeof item === 'object' && item !== null && 'visible' in item),
  );
}
