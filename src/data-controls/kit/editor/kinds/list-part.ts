import {
  afterNextRender,
  Component,
  computed,
  effect,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { ButtonComponent } from '../../button-component';
import { ItemComponent } from '../../item-component';
import type { KitEvent } from '../../kit-event';
import { KitIconComponent } from '../../kit-icon-component';
import { type Query, queryList, type Sort } from '../../query';
import { readField } from '../../read-field';
import { SourceNoteComponent } from '../../source-note-component';
import { toCssSize } from '../../to-css-size';
import { isSameValue } from '../is-same-value';
import { ItemsPart, type Row } from './items-part';

/** Items to put in order by dragging. The value lists them in that order. */
@Component({
  selector: 'kpt-list',
  imports: [ButtonComponent, ItemComponent, KitIconComponent, SourceNoteComponent],
  template: `
    <ul
      class="kpt-rows"
      [class.with-press]="activeStateEnabled()"
      [class.fixed]="isOff()"
      [attr.dir]="listRtlEnabled() ? 'rtl' : null"
      [attr.aria-label]="label() || null"
      [attr.tabindex]="height() ? 0 : null"
      [style.height]="toCssSize(height())"
    >
      @for (group of groups(); track group.name) {
        @if (group.name) {
          <li class="group-name">{{ group.name }}</li>
        }
        @for (row of group.rows; track row.index) {
          <li
            [title]="row.title"
            [class.item-disabled]="row.isOff"
            [class.dragged]="dragged() === row.index"
            [class.target]="target() === row.index"
            [draggable]="canMove()"
            (dragstart)="pickUp(row.index, $event)"
            (dragover)="aim(row.index, $event)"
            (drop)="drop(row.index, $event)"
            (dragend)="dragged.set(null); target.set(null)"
          >
            <kpt-item [item]="row.item" [text]="row.text" [template]="itemTemplate()" />
            @if (allowDeletion() && !isOff()) {
              @if (asked() === row.index) {
                <kpt-button text="Delete" type="danger" (pressed)="remove(row, $event.event)" />
              } @else {
                <button
                  type="button"
                  class="kpt-icon-button"
                  [attr.aria-label]="'Delete ' + row.text"
                  (click)="itemDeleteMode() === 'static' ? remove(row, $event) : asked.set(row.index)"
                >
                  <kpt-kit-icon icon="fa-xmark" />
                </button>
              }
            }
          </li>
        }
      }
    </ul>
    <kpt-source-note [source]="dxDataSource()" [emptyText]="emptyText()" />
    @if (dxDataSource().hasMore()) {
      <kpt-button text="Show more" stylingMode="text" (pressed)="dxDataSource().more()" />
    }
  `,
})
export class ListPart extends ItemsPart {
  readonly height = input<string | number>();
  readonly allowReordering = input(true);
  readonly allowDeletion = input(false);
  /** "static" deletes at once; with any other value a second button asks first. */
  readonly itemDeleteMode = input('static');
  readonly activeStateEnabled = input(false);
  readonly listRtlEnabled = input(false);
  readonly reorderType = input<'object' | 'key'>('object');

  readonly emitObjectReordered = output<KitEvent>();
  readonly emitItemReordered = output<readonly unknown[]>();
  readonly itemDeleting = output<KitEvent>();
  readonly itemDeleted = output<KitEvent>();
  readonly contentReadyEvent = output<KitEvent>();

  protected readonly toCssSize = toCssSize;
  protected readonly dragged = signal<number | null>(null);
  protected readonly target = signal<number | null>(null);
  protected readonly asked = signal<number | null>(null);
  protected readonly isOff = computed(() => this.disabled() || this.readOnly());
  protected readonly canMove = computed(() => this.allowReordering() && !this.isOff());
  protected override readonly list = computed(() => {
    const removed = this.removed();
    return (this.items() ?? this.dataSource() ?? []).filter((item) => !removed.includes(item));
  });
  private readonly removed = linkedSignal<unknown, readonly unknown[]>({
    source: this.dataSource,
    computation: () => [],
  });
  private pageBefore = 0;

  constructor() {
    super();
    effect(() => {
      const source = this.dxDataSource();
      untracked(() => {
        source.ask();
      });
    });
    afterNextRender(() => {
      this.contentReadyEvent.emit(this.about());
    });
  }

  /** Sorts the items as the value lists them. Items that it lacks come first. */
  protected override order(): Partial<Query> {
    const { sort = [], ...query } = super.order();
    const take = Math.max(Number(this.pageSize()), this.pageBefore);
    const value = this.value();
    if (!Array.isArray(value) || value.length === 0) return { ...query, sort, take };
    const keys = this.reorderType() === 'key' ? value : value.map((item) => this.keyOf(item));
    const place: Sort = { field: (item) => keys.findIndex((key) => isSameValue(key, this.keyOf(item))) };
    return { ...query, sort: [place, ...sort], take };
  }

  protected pickUp(index: number, event: DragEvent): void {
    event.dataTransfer?.setData('text/plain', ''); // some browsers drag only elements that have data
    this.dragged.set(index);
  }

  protected aim(index: number, event: DragEvent): void {
    if (this.dragged() === null) return;
    event.preventDefault();
    this.target.set(index);
  }

  protected drop(toIndex: number, event: DragEvent): void {
    const fromIndex = this.dragged();
    if (fromIndex === null) return;
    event.preventDefault();
    this.onItemReordered({ ...this.about(event), fromIndex, toIndex });
  }

  protected remove({ item }: Row, event?: Event): void {
    this.asked.set(null);
    const record = { ...this.about(event), value: item, cancel: false };
    this.itemDeleting.emit(record);
    if (record.cancel) return;
    this.removed.update((removed) => [...removed, item]);
    this.itemDeleted.emit({ ...this.about(event), value: item });
  }

  private onItemReordered(event: KitEvent & { fromIndex: number; toIndex: number }): void {
    const source = this.dxDataSource();
    const shown = source.items();
    const isWhole = Boolean(this.customStoreLoad()) || !source.hasMore();
    const all = isWhole ? shown : queryList(this.list(), { ...source.query(), take: Infinity }).data;
    const moved = all.toSpliced(event.fromIndex, 1).toSpliced(event.toIndex, 0, all[event.fromIndex]);
    this.pageBefore = shown.length;
    const value = this.reorderType() === 'key' ? moved.map((item) => this.keyOf(item)) : moved;
    this.chosen.emit({ ...event, value, previousValue: this.value() });
    this.emitObjectReordered.emit(event);
    this.emitItemReordered.emit(moved);
  }

  private keyOf(item: unknown): unknown {
    return typeof item === 'object' && item !== null ? readField(item, this.valueExpr()) : item;
  }
}
