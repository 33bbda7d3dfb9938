import { Listbox, Option } from '@angular/aria/listbox';
import {
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  type TemplateRef,
  type WritableSignal,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ConfigService } from '../../app/core/config/config-service';
import { ItemComponent } from '../kit/item-component';
import { KitIconComponent } from '../kit/kit-icon-component';
import { isFound } from '../kit/query';
import { asText, readField } from '../kit/read-field';

type Template = TemplateRef<unknown>;

/** An empty list for null and undefined. */
const toList = (items: unknown[] | null | undefined): unknown[] => items ?? [];

interface Side {
  readonly name: 'source' | 'target';
  readonly header: () => string;
  readonly items: () => unknown[];
  readonly selected: WritableSignal<unknown[]>;
}

/** Two lists, with buttons that move items between them. */
@Component({
  selector: 'kpt-pick-list',
  imports: [ItemComponent, KitIconComponent, Listbox, Option],
  templateUrl: './pick-list-component.html',
})
export class PickListComponent {
  readonly sourceHeader = input('');
  readonly targetHeader = input('');
  /** Both arrays are changed in place: they are the host's own. */
  readonly source = input([], { transform: toList });
  readonly target = input([], { transform: toList });
  readonly valueExpr = input('key');
  readonly displayExpr = input('displayName');
  readonly sortExpr = input('displayName');
  readonly showSourceFilter = input(false);
  readonly noSelectionErrorMessage = input('This field is required');
  readonly control = input<AbstractControl<unknown>>();
  /** Draws items whose `isActive` is false. */
  readonly inactivePlanTemplate = input<Template | null>(null);
  /** Draws the other items of each list. */
  readonly customTemplates = input<Partial<Record<Side['name'], Template>>>({});

  readonly dataFieldChanged = output<unknown[]>();
  readonly emitObjectChanged = output<unknown[]>();
  readonly movedToSource = output<unknown[]>();
  readonly movedToTarget = output<unknown[]>();

  protected readonly filter = signal('');
  protected readonly isMissing = signal(false);
  protected readonly from: Side = {
    name: 'source',
    header: this.sourceHeader,
    items: computed(() => this.listed(this.source(), this.filter()), { equal: () => false }),
    selected: signal<unknown[]>([]),
  };
  protected readonly to: Side = {
    name: 'target',
    header: this.targetHeader,
    items: computed(() => this.listed(this.target()), { equal: () => false }),
    selected: signal<unknown[]>([]),
  };

  /** Goes up with each move, so that the lists are drawn again although their arrays stay the same. */
  private readonly moves = signal(0);
  private readonly selectsRanges = inject(ConfigService).featureFlags.showShiftSelectionInListPicker;
  private anchor: unknown;

  /** Shows the error if nothing is chosen. Hosts call this. */
  updateValidation(): void {
    this.isMissing.set(this.target().length === 0);
  }

  protected textOf(item: unknown): string {
    return asText(readField(item, this.displayExpr()));
  }

  protected templateOf(item: unknown, { name }: Side): Template | null {
    const isInactive = (item as { isActive?: boolean }).isActive === false;
    return (isInactive ? this.inactivePlanTemplate() : null) ?? this.customTemplates()[name] ?? null;
  }

  /** With Shift, selects all items from the one clicked before to this one. */
  protected select(side: Side, { shiftKey, target }: MouseEvent): void {
    const clicked = (target as Element).closest('[role="option"]');
    const item = side.items()[Number(clicked?.getAttribute('data-index') ?? -1)];
    if (!this.selectsRanges || item === undefined) return;
    const value = readField(item, this.valueExpr());
    if (!shiftKey) {
      if (side.selected().length > 0) this.anchor = readField(side.selected().at(-1), this.valueExpr());
      return;
    }
    const values = this[side.name]().map((one) => readField(one, this.valueExpr()));
    const [start, end] = [values.indexOf(this.anchor), values.indexOf(value)];
    if (start < 0 || start === end) return;
    side.selected.set(this[side.name]().slice(Math.min(start, end), Math.max(start, end) + 1));
  }

  protected move(items: readonly unknown[], side: Side): void {
    const isChosen = side === this.from;
    const [from, to] = isChosen ? [this.source(), this.target()] : [this.target(), this.source()];
    const moved = from.filter((item) => items.includes(item));
    from.splice(0, from.length, ...from.filter((item) => !items.includes(item)));
    to.push(...moved);
    side.selected.set([]);
    (isChosen ? this.movedToTarget : this.movedToSource).emit(moved);
    if (isChosen) this.isMissing.set(false);
    this.sort(to);
    this.moves.update((count) => count + 1);
    this.publish();
  }

  /** Sorts by the JSON text of `sortExpr`, so 10 comes before 9. */
  private sort(items: unknown[]): void {
    const toText = (item: unknown) => JSON.stringify(readField(item, this.sortExpr()) ?? null);
    items.sort((a, b) => toText(a).localeCompare(toText(b)));
  }

  private publish(): void {
    const values = this.target().map((item) => readField(item, this.valueExpr()));
    this.control()?.markAsDirty();
    this.control()?.setValue(values);
    this.dataFieldChanged.emit(values);
    this.emitObjectChanged.emit([...this.target()]);
  }

  private listed(items: readonly unknown[], text = ''): unknown[] {
    this.moves();
    return items.filter((item) => isFound(item, { text, fields: [this.displayExpr()], mode: 'contains' }));
  }
}
