/*
 * Draws a tree directly on the page, with a note about the state of its source below. `TreePart`
 * asks for the items and supplies the text of the nodes, and a chosen node goes out through
 * `tellChange`. Disabled and read-only look the same to the tree: both block it.
 */
import { afterNextRender, Component, input, output } from '@angular/core';
import type { KitEvent } from '../../kit-event';
import { SourceNoteComponent } from '../../source-note-component';
import { toCssSize } from '../../to-css-size';
import { TreeComponent } from '../../tree-component';
import { TreePart } from './tree-part';

@Component({
  selector: 'kpt-tree-view',
  imports: [SourceNoteComponent, TreeComponent],
  template: `
    <div
      class="kpt-rows"
      [class.fixed]="disabled() || readOnly()"
      [style.height]="toCssSize(height())"
      (focusin)="focusIn.emit(about($event))"
    >
      <kpt-tree
        [items]="dxDataSource().items()"
        [keyField]="keyField()"
        [parentField]="parentIdExpr()"
        [textField]="nodeText()"
        [value]="value()"
        [label]="label()"
        [disabled]="disabled() || readOnly()"
        [itemTemplate]="itemTemplate()"
        (chosen)="tellChange($event)"
      />
      <kpt-source-note [source]="dxDataSource()" [emptyText]="emptyText()" />
    </div>
  `,
})
export class TreeViewPart extends TreePart {
  readonly height = input<string | number>();
  readonly contentReadyEvent = output<KitEvent>();

  protected readonly toCssSize = toCssSize;

  constructor() {
    super();
    // Fires once, after the first rendering, and doesn't wait for the source, so the items may
    // still be on their way.
    afterNextRender(() => {
      this.contentReadyEvent.emit(this.about());
    });
  }
}
