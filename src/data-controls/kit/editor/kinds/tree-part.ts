import { computed, Directive, effect, input, untracked } from '@angular/core';
import type { Query } from '../../query';
import { readField } from '../../read-field';
import { ItemsPart } from './items-part';

/** Loads all items at once, since each item names its parent. */
@Directive()
export abstract class TreePart extends ItemsPart {
  readonly parentIdExpr = input('parentId');
  readonly displayInTreeviewExpr = input<string | ((item: unknown) => string)>('displayInTreeview');

  /** An item's text in the tree, which may differ from that in the field. */
  protected readonly nodeText = computed(() => {
    const own = this.displayInTreeviewExpr();
    return (item: unknown) =>
      readField(item, typeof own === 'function' ? own(item) : own) ?? readField(item, this.textField());
  });

  constructor() {
    super();
    effect(() => {
      const source = this.dxDataSource();
      untracked(() => {
        source.ask();
      });
    });
  }

  protected override order(): Partial<Query> {
    return { ...super.order(), take: Infinity };
  }
}
