import { computed, Directive, effect, input, untracked } from '@angular/core';
import type { Query } from '../../query';
import { readField } from '../../read-field';
import { ItemsPart } from './items-part';

/** Items that name their parents: all of them are needed at once. */
@Directive()
export abstract class TreePart extends ItemsPart {
  readonly parentIdExpr = input('parentId');
  readonly displayInTreeviewExpr = input<string | ((item: unknown) => string)>('displayInTreeview');

  /** In a tree an item can have a text of its own. */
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
