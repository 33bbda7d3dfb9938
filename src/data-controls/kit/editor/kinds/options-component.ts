import { Combobox, ComboboxPopup, ComboboxWidget } from '@angular/aria/combobox';
import { Listbox, Option } from '@angular/aria/listbox';
import {
  afterRenderEffect,
  Component,
  computed,
  input,
  model,
  output,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import type { DataSource } from '../../data-source';
import { identify } from '../../identify';
import { ItemComponent } from '../../item-component';
import { type DropDownOptions, PopupDirective } from '../../popup-directive';
import { SourceNoteComponent } from '../../source-note-component';
import type { ItemGroup, Row } from './items-part';

let lists = 0;

/** The list below a field. The focus stays in the field, which passes its keys on to the list. */
@Component({
  selector: 'kpt-options',
  imports: [ComboboxPopup, ComboboxWidget, ItemComponent, Listbox, Option, PopupDirective, SourceNoteComponent],
  template: `
    <div
      [kptPopup]="anchor()"
      [options]="options()"
      [(isOpen)]="isOpen"
      [class.away]="groups().length === 0 && !emptyText()"
      (mousedown)="$event.preventDefault()"
    >
      @if (heading()) {
        <header>{{ heading() }}</header>
      }
      <ng-content select="header" />
      <ng-template ngComboboxPopup [combobox]="combobox()">
        <div
          #list="ngListbox"
          ngComboboxWidget
          ngListbox
          class="kpt-options"
          focusMode="activedescendant"
          selectionMode="explicit"
          tabindex="-1"
          [multi]="isMulti()"
          [value]="selected()"
          [activeDescendant]="list.activeDescendant()"
          [attr.aria-label]="label() || 'Choices'"
          (scroll)="fill()"
          (keydown.enter)="chooseActive($event)"
          (valueChange)="isMulti() && picked.emit($event)"
        >
          @for (group of groups(); track group.name) {
            <div [attr.role]="group.name ? 'group' : 'presentation'" [attr.aria-label]="group.name || null">
              @if (group.name) {
                <div class="group-name" aria-hidden="true">
                  <kpt-item [item]="group.item" [text]="group.name" [template]="groupTemplate()" />
                </div>
              }
              @for (row of group.rows; track row.index) {
                <!-- eslint-disable-next-line @angular-eslint/template/click-events-have-key-events -- the field has the keys -->
                <div
                  ngOption
                  [id]="idOf(row)"
                  [value]="row"
                  [label]="row.text"
                  [disabled]="row.isOff"
                  [title]="row.title"
                  [class]="itemTemplateClass()"
                  [class.item-disabled]="row.isOff"
                  [class.item-separator]="row.isSeparator"
                  [class.ticked]="isMulti() && hasTicks()"
                  (click)="choose(row, $event)"
                >
                  <kpt-item [item]="row.item" [text]="row.text" [template]="itemTemplate()" />
                </div>
              }
            </div>
          }
        </div>
      </ng-template>
      <kpt-source-note [source]="source()" [emptyText]="emptyText()" />
      <ng-content select="footer" />
    </div>
  `,
})
export class OptionsComponent {
  readonly combobox = input.required<Combobox>();
  readonly anchor = input.required<HTMLElement>();
  readonly source = input.required<DataSource>();
  readonly groups = input.required<readonly ItemGroup[]>();
  readonly keys = input.required<readonly unknown[]>();
  readonly options = input<DropDownOptions>({});
  readonly label = input('');
  readonly heading = input('');
  /** Shown when there are no items. If it is empty, no list opens then. */
  readonly emptyText = input('');
  /** Whether the list doesn't match the typed text yet: Enter must not choose from it then. */
  readonly isBehind = input(false);
  readonly isMulti = input(false);
  readonly hasTicks = input(false);
  readonly itemTemplate = input<TemplateRef<unknown> | null>(null);
  readonly groupTemplate = input<TemplateRef<unknown> | null>(null);
  readonly itemTemplateClass = input('');
  readonly isOpen = model(false);

  /** The row that was chosen, in a list for one choice. */
  readonly chosen = output<{ row: Row; event: Event }>();
  /** The ticked rows among those shown, in a list for several choices. */
  readonly picked = output<readonly Row[]>();

  private readonly rows = computed(() => this.groups().flatMap(({ rows }) => rows));
  protected readonly selected = computed(() => {
    const chosen = new Set(this.keys().map(identify));
    return this.rows().filter(({ key }) => chosen.has(identify(key)));
  });

  private readonly list = viewChild(Listbox);
  private readonly id = `options-${String(++lists)}`;

  constructor() {
    afterRenderEffect(() => {
      if (this.list()?.activeDescendant()) this.list()?.scrollActiveItemIntoView();
    });
    afterRenderEffect(() => {
      if (this.isOpen() && this.groups().length > 0) this.fill();
    });
  }

  /** Chooses the row that the arrow keys have moved to. */
  protected chooseActive(event: Event): void {
    const id = this.list()?.activeDescendant();
    const row = this.rows().find((row) => this.idOf(row) === id);
    if (row && !this.isBehind()) this.choose(row, event);
  }

  protected choose(row: Row, event: Event): void {
    if (!row.isOff && !this.isMulti()) this.chosen.emit({ row, event });
  }

  /** Loads more items when the end of the list is near. */
  protected fill(): void {
    const list = this.list()?.element;
    if (list && list.scrollHeight - list.scrollTop - list.clientHeight < 200) this.source().more();
  }

  protected idOf({ index }: Row): string {
    return `${this.id}-${String(index)}`;
  }
}
