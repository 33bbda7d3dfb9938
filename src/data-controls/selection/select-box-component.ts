import { Component, effect, input, output, signal, untracked, viewChild } from '@angular/core';
import type { Attributes } from '../kit/attributes-directive';
import { SelectBoxPart } from '../kit/editor/kinds/select-box-part';
import type { DropDownOptions } from '../kit/popup-directive';

/** A list to choose one item from, without label and form control. */
@Component({
  selector: 'kpt-select-box',
  imports: [SelectBoxPart],
  host: { class: 'field' },
  template: `
    <kpt-select-part
      [width]="width()"
      [placeholder]="text()"
      [label]="text()"
      [stylingMode]="stylingMode()"
      [displayExpr]="displayExpr()"
      [valueExpr]="valueExpr()"
      [dataSource]="items()"
      [dataSourceSorted]="false"
      [dropdownOptions]="dropDownOptions()"
      [inputAttr]="inputAttr()"
      [searchExpr]="searchExpr()"
      [searchEnabled]="searchEnabled()"
      [value]="value()"
      (changed)="value.set($event.value)"
    />
  `,
})
export class SelectBoxComponent {
  readonly width = input<string | number>('100%');
  readonly text = input('Select an item');
  readonly stylingMode = input('outlined');
  readonly displayExpr = input('value');
  readonly valueExpr = input('key');
  readonly items = input<readonly unknown[]>([]);
  readonly dropDownOptions = input<DropDownOptions>({ maxHeight: 200 });
  readonly inputAttr = input<Attributes>({ autocomplete: 'off' });
  readonly searchExpr = input<readonly string[]>(['value']);
  readonly searchEnabled = input(true);

  /** The chosen value has changed, the list has opened or closed, or the text in the field has changed. */
  readonly optionChanged = output<unknown>();

  protected readonly value = signal<unknown>(null);
  private readonly part = viewChild.required(SelectBoxPart);

  constructor() {
    this.tell(() => this.value(), null);
    this.tell(() => this.part().isOpen(), false);
    this.tell(() => this.part().text(), '');
  }

  private tell(read: () => unknown, first: unknown): void {
    let known = first;
    effect(() => {
      const next = read();
      if (next === known) return;
      known = next;
      untracked(() => {
        this.optionChanged.emit(next);
      });
    });
  }
}
