/*
 * Shows the chosen item on a button that opens a popup with a tree. The button, the popup and the
 * focus handling share `isTreeDropDownOpened`, and once the popup is open the focus moves into the
 * tree. A choice in the tree, or the clear button, ends in `onDropdownItemSelectionChanged`, which
 * emits `chosen` but doesn't store the value itself. The button changes only when the new value
 * comes back through `value()`.
 */
import { Component, computed, input, signal } from '@angular/core';
import { type Attributes, AttributesDirective } from '../../attributes-directive';
import { ItemComponent } from '../../item-component';
import { KitIconComponent } from '../../kit-icon-component';
import { type DropDownOptions, PopupDirective } from '../../popup-directive';
import { readField } from '../../read-field';
import { SourceNoteComponent } from '../../source-note-component';
import { TreeComponent } from '../../tree-component';
import { isSameValue } from '../is-same-value';
import { markTrademark } from '../mark-trademark';
import { TreePart } from './tree-part';

/**
 * Counts across all instances, so that each tree gets its own id ("tree-1", "tree-2") for the
 * button's `aria-controls`.
 */
let trees = 0;

/** A field that opens a tree to choose from. */
@Component({
  selector: 'kpt-drop-down-box',
  imports: [AttributesDirective, ItemComponent, KitIconComponent, PopupDirective, SourceNoteComponent, TreeComponent],
  host: { '(focusout)': 'leave($event)' },
  template: `
    <div #box class="kpt-box" [class.fixed]="isOff()">
      <button
        type="button"
        role="combobox"
        aria-haspopup="tree"
        [attr.aria-expanded]="isTreeDropDownOpened()"
        [attr.aria-controls]="treeId"
        [disabled]="isOff()"
        [kptAttributes]="{ ...spoken(), ...inputAttr() }"
        (click)="isTreeDropDownOpened.set(!isTreeDropDownOpened())"
        (keydown.arrowdown)="$event.preventDefault(); isTreeDropDownOpened.set(true)"
      >
        @if (chosenItem(); as item) {
          <kpt-item [item]="item" [text]="textOf(item)" />
        } @else {
          <span class="placeholder">{{ placeholder() }}</span>
        }
      </button>
      <span class="tools">
        @if (showClearButton() && chosenItem() && !isOff()) {
          <button
            type="button"
            class="kpt-icon-button"
            aria-label="Clear"
            (click)="onDropdownItemSelectionChanged(null); focus()"
          >
            <kpt-kit-icon icon="fa-xmark" />
          </button>
        }
        <span class="kpt-icon-button"><kpt-kit-icon icon="fa-chevron-down" /></span>
      </span>
    </div>
    <div
      [id]="treeId"
      [kptPopup]="box"
      [options]="popupOptions()"
      [(isOpen)]="isTreeDropDownOpened"
      (toggle)="isTreeDropDownOpened() && treeDropDownBoxView.focus()"
    >
      <kpt-tree
        #treeDropDownBoxView
        [items]="dxDataSource().items()"
        [keyField]="keyField()"
        [parentField]="parentIdExpr()"
        [textField]="nodeText()"
        [value]="value()"
        [label]="label()"
        [itemTemplate]="itemTemplate()"
        (chosen)="onDropdownItemSelectionChanged($event)"
      />
      <kpt-source-note [source]="dxDataSource()" [emptyText]="emptyText()" />
    </div>
  `,
})
export class DropDownBoxPart extends TreePart {
  readonly placeholder = input<string>();
  readonly inputAttr = input<Attributes>();
  readonly showClearButton = input(false);
  readonly dropdownOptions = input<DropDownOptions>();
  readonly popupWidth = input<string | number>(400);

  protected readonly isTreeDropDownOpened = signal(false);
  protected readonly treeId = `tree-${String(++trees)}`;
  /**
   * A button has no read-only state, so a read-only field is disabled like a disabled one.
   */
  protected readonly isOff = computed(() => this.disabled() || this.readOnly());
  /**
   * The host's options are spread last and therefore override `popupWidth` and the height of 360.
   */
  protected readonly popupOptions = computed<DropDownOptions>(() => ({
    width: this.popupWidth(),
    maxHeight: 360,
    ...this.dropdownOptions(),
  }));
  /**
   * Looks only among the items that the data source holds at the moment. If the value isn't among
   * them, the placeholder appears and the clear button is hidden.
   */
  protected readonly chosenItem = computed(() =>
    this.dxDataSource()
      .items()
      .find((item) => isSameValue(readField(item, this.keyField()), this.value())),
  );
  /**
   * Each item is passed to `markTrademark` before anything reads the list. The host's own array is
   * returned, not a copy, and a missing one counts as empty.
   */
  protected override readonly list = computed(() => {
    const items = this.dataSource() ?? [];
    for (const item of items) markTrademark(item, this.displayInTreeviewExpr());
    return items;
  });

  protected onDropdownItemSelectionChanged(value: unknown): void {
    // The event carries the old value next to the new one, so it is put together before any
    // listener can change the control. Null as the new value means cleared.
    this.chosen.emit({ ...this.about(), value, previousValue: this.value() });
    this.isTreeDropDownOpened.set(false);
  }

  /** Closes the tree when the focus goes to another field. */
  protected leave({ relatedTarget }: FocusEvent): void {
    // `relatedTarget` is null when the focus goes nowhere, for example when the browser window
    // loses it; the tree then stays open. It also stays open while the focus moves between
    // elements inside this component.
    if (relatedTarget && !this.element.contains(relatedTarget as Node)) this.isTreeDropDownOpened.set(false);
  }
}
