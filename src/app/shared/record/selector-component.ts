/*
 * Wraps `kpt-select` as a form control of its own. Values from the outer form come in through
 * `writeValue` and go silently to the inner control; a choice in the inner control goes back out
 * through its `valueChanges`.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, NG_VALUE_ACCESSOR } from '@angular/forms';
import { ListOption } from '../../base/helpers/list-option';
import { SelectComponent } from '../widgets/select-component';
import { ValueWidget } from '../widgets/value-widget';

/** Chooses one text from a list. A stored text that isn't in the list is shown all the same. */
@Component({
  selector: 'kpt-selector',
  imports: [SelectComponent],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: SelectorComponent, multi: true }],
  template: `
    <kpt-select [control]="control" [dataSource]="options()" [placeholder]="placeholder()" [takesText]="takesText()" />
  `,
})
export class SelectorComponent extends ValueWidget<string> {
  readonly dataSource = input<readonly ListOption[]>([new ListOption(0, 'None')]);
  readonly takesText = input(false, { transform: booleanAttribute });

  protected readonly control = new FormControl<string | null>(null);
  /**
   * With the options A and B and the stored text C, the list becomes C, A, B. An empty text or an
   * empty list adds nothing.
   */
  protected readonly options = computed(() => {
    const [text, options] = [this.value(), this.dataSource()];
    const isKnown = !text || options.length === 0 || options.some(({ value }) => value === text);
    return isKnown ? options : [new ListOption(text, text), ...options];
  });

  constructor() {
    super();
    // Each choice also counts as a touch, so the outer control can show its errors from then on.
    this.control.valueChanges.pipe(takeUntilDestroyed()).subscribe((value) => {
      this.change(value);
      this.reportTouch();
    });
  }

  override writeValue(value: string | null): void {
    super.writeValue(value);
    // Without `emitEvent: false`, a value set by the form would come back through the subscription
    // as if the user had chosen it, and mark the control as touched.
    this.control.setValue(value, { emitEvent: false });
  }
}
