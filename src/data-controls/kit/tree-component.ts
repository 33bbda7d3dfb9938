/*
 * Turns a flat list of items into a tree and draws it with Angular Aria's tree directives. nodes()
 * groups the items by their parents' keys and builds nested nodes from the roots down. The
 * template then draws one level and calls itself for the children of each node, passing on the
 * group they belong to. The chosen key comes in through `value` and goes out through `chosen`,
 * which stays silent when the tree reports an empty selection.
 */
import { Tree, TreeItem, TreeItemGroup } from '@angular/aria/tree';
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, input, output, type TemplateRef } from '@angular/core';
import { ItemComponent } from './item-component';
import { KitIconComponent } from './kit-icon-component';
import { asText, type FieldPath, readField } from './read-field';

interface Node {
  readonly key: unknown;
  readonly item: unknown;
  readonly text: string;
  readonly isOff: boolean;
  /**
   * Sets whether the branch is drawn open. Afterwards the user's clicks change the tree item's own
   * state, and this counts again only when it changes.
   */
  readonly isOpen: boolean;
  readonly children: readonly Node[];
}

/** A tree of items, of which one can be chosen. Each item names its parent. */
@Component({
  selector: 'kpt-tree',
  imports: [ItemComponent, KitIconComponent, NgTemplateOutlet, Tree, TreeItem, TreeItemGroup],
  template: `
    <ul
      #tree="ngTree"
      ngTree
      class="kpt-tree"
      [value]="selected()"
      [disabled]="disabled()"
      [attr.aria-label]="label() || 'Choices'"
      (valueChange)="$event.length > 0 && chosen.emit($event[0])"
    >
      <ng-container [ngTemplateOutlet]="branch" [ngTemplateOutletContext]="{ nodes: nodes(), parent: tree }" />
    </ul>

    <ng-template #branch let-nodes="nodes" let-parent="parent">
      @for (node of asNodes(nodes); track node.key) {
        <li
          #treeItem="ngTreeItem"
          ngTreeItem
          [parent]="parent"
          [value]="node.key"
          [label]="node.text"
          [disabled]="node.isOff"
          [expanded]="node.isOpen"
        >
          <div class="node">
            @if (node.children.length > 0) {
              <kpt-kit-icon
                [icon]="treeItem.expanded() ? 'fa-chevron-down' : 'fa-chevron-right'"
                (click)="$event.stopPropagation(); treeItem.expanded.set(!treeItem.expanded())"
              />
            }
            <kpt-item [item]="node.item" [text]="node.text" [template]="itemTemplate()" />
          </div>
          @if (node.children.length > 0) {
            <ul role="group">
              <ng-template #group="ngTreeItemGroup" ngTreeItemGroup [ownedBy]="treeItem">
                <ng-container
                  [ngTemplateOutlet]="branch"
                  [ngTemplateOutletContext]="{ nodes: node.children, parent: group }"
                />
              </ng-template>
            </ul>
          }
        </li>
      }
    </ng-template>
  `,
})
export class TreeComponent {
  readonly items = input.required<readonly unknown[]>();
  readonly keyField = input.required<FieldPath>();
  readonly parentField = input.required<FieldPath>();
  readonly textField = input.required<FieldPath>();
  readonly value = input<unknown>();
  readonly label = input('');
  readonly disabled = input(false);
  readonly itemTemplate = input<TemplateRef<unknown> | null>(null);

  /** The chosen item's key. */
  readonly chosen = output<unknown>();

  /**
   * The tree takes a list of chosen keys. Only null and undefined mean that nothing is chosen; 0
   * is a key like others.
   */
  protected readonly selected = computed(() =>
    this.value() === null || this.value() === undefined ? [] : [this.value()],
  );
  protected readonly nodes = computed(() => {
    // All keys are gathered first, since a parent may stand after its children in the list.
    const keys = new Set(this.items().map((item) => readField(item, this.keyField())));
    const families = new Map<unknown, unknown[]>();
    for (const item of this.items()) {
      const parent = readField(item, this.parentField());
      // An item whose parent isn't in the list becomes a root instead of vanishing. With the keys
      // 1, 2, 3 and the parents 0, 1, 9, the roots are 1 and 3, and 2 goes under 1.
      const family = keys.has(parent) ? parent : undefined;
      families.set(family, [...(families.get(family) ?? []), item]);
    }
    // Siblings keep the order of the list. Items need keys other than undefined, which stands for
    // the parent of the roots here.
    const toNodes = (parent: unknown): readonly Node[] =>
      (families.get(parent) ?? []).map((item) => {
        const key = readField(item, this.keyField());
        // Children are built before their parent, whose `isOpen` depends on theirs. If 3 is chosen
        // and lies under 2, which lies under 1, then 2 opens for its child's key and 1 because 2
        // is open, while 3 itself stays closed.
        const children = toNodes(key);
        return {
          key,
          item,
          children,
          text: asText(readField(item, this.textField())),
          isOff: (item as { disabled?: boolean }).disabled === true,
          isOpen: children.some((child) => child.isOpen || child.key === this.value()),
        };
      });
    return toNodes(undefined);
  });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Focuses the item that the Tab key would reach, the one with tabindex 0. Without such an item,
   * as in an empty tree, nothing happens.
   */
  focus(): void {
    this.element.querySelector<HTMLElement>('[role="treeitem"][tabindex="0"]')?.focus();
  }

  /** Gives the nodes their type back, which a recursive template loses. */
  protected asNodes(nodes: unknown): readonly Node[] {
    return nodes as readonly Node[];
  }
}
