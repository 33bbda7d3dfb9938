import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { exclusive } from '../../base/helpers/exclusive';
import type { ListOption } from '../../base/helpers/list-option';
import { ControlDirective } from './control-directive';
import { FieldComponent } from './field-component';
import { OptionPicker } from './option-picker';
import { ValueWidget } from './value-widget';

/** A choice from a list: one value, or a list of them. */
@Component({
  selector: 'kpt-select',
  imports: [IonIcon, TranslatePipe],
  hostDirectives: [{ directive: ControlDirective, inputs: ['formControl: control'] }],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: SelectComponent, multi: true }],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [disabled]="isDisabled()"
      (click)="open()"
      (blur)="open.isRunning() || reportTouch()"
    >
      <span [class.muted]="!text()">{{ text() || (placeholder() | translate) }}</span>
      <ion-icon src="assets/icons/dropdown.svg" aria-hidden="true" />
    </button>
  `,
})
export class SelectComponent extends ValueWidget<unknown> {
  readonly dataSource = input<readonly ListOption[]>([]);
  readonly selectMultiple = input(false, { transform: booleanAttribute });
  /** With a search box in the list. */
  readonly filter = input(false, { transform: booleanAttribute });
  /** Whether the patient may also type a text that isn't in the list. */
  readonly takesText = input(false, { transform: booleanAttribute });

  protected readonly text = computed(() =>
    this.dataSource()
      .filter((option) => this.chosen().includes(option.value))
      .map((option) => option.text)
      .join(', '),
  );
  private readonly chosen = computed(() => {
    const value = this.value();
    if (!this.selectMultiple()) return [value];
    return Array.isArray(value) ? (value as unknown[]) : [];
  });
  private readonly field = inject(FieldComponent, { optional: true });
  private readonly picker = inject(OptionPicker);

  protected readonly open = exclusive(async () => {
    const choice = this.picker.pickOptions({
      heading: this.field?.label() ?? this.placeholder(),
      // A field that must be filled in offers no empty choice.
      options: this.dataSource().filter(({ text }) => text || !this.field?.required()),
      selected: this.chosen(),
      multiple: this.selectMultiple(),
      filter: this.filter(),
      takesText: this.takesText(),
    });
    const { role, values } = await choice.finally(this.reportTouch);
    if (role === 'set') this.change(this.selectMultiple() ? values : values[0]);
    if (role === 'typed') this.change(this.find(values[0] as string));
  });

  /** The value of the option with this text, or else the text itself. */
  private find(typed: string): unknown {
    const option = this.dataSource().find(({ text }) => text.toLowerCase() === typed.toLowerCase());
    return option ? option.value : typed;
  }
}
