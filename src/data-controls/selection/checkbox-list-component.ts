/*
 * Renders one check box per option and reports the ticked ones as a single list. An effect joins
 * the `checked` controls in a form array, whose changes are debounced and then emitted. The two
 * buttons write to the same controls, so their changes take the same path as a click.
 */
import { Component, computed, effect, input, output } from '@angular/core';
import { FormArray, type FormControl } from '@angular/forms';
import { debounceTime, filter } from 'rxjs';
import { ButtonComponent } from '../kit/button-component';
import { EditorComponent } from '../kit/editor/editor-component';

export interface CheckboxOption {
  readonly text: FormControl<string>;
  readonly checked: FormControl<boolean>;
  readonly rid: FormControl<unknown>;
  /**
   * Greys the box out and also keeps it out of "Select All" and "Clear All".
   */
  readonly forceDisabled: boolean;
}

/** Check boxes in the order of their names, two to a row. */
@Component({
  selector: 'kpt-checkbox-list',
  imports: [ButtonComponent, EditorComponent],
  host: { class: 'field' },
  template: `
    @if (message()) {
      <p>{{ message() }}</p>
    }
    @if (showAllButtons()) {
      <div class="button-container">
        <kpt-button text="Select All" stylingMode="text" (pressed)="setAll(true)" />
        <kpt-button text="Clear All" stylingMode="text" (pressed)="setAll(false)" />
      </div>
    }
    <div class="checkbox-container">
      @for (option of options(); track option) {
        <kpt-editor
          class="checkbox-item"
          editorType="dx-check-box"
          [label]="option.text.value"
          [hint]="option.text.value"
          [control]="option.checked"
          [forceDisabled]="option.forceDisabled"
        />
      }
    </div>
  `,
})
export class CheckboxListComponent {
  readonly checkboxOptions = input<readonly CheckboxOption[] | null>();
  readonly showAllButtons = input(false);
  readonly message = input('');

  /** The `rid`s of all ticked boxes, half a second after a change. */
  readonly optionsChanged = output<unknown[]>();

  /**
   * `toSorted` copies, so the host's array keeps its order. The names are read from controls, not
   * signals, so renaming an option doesn't sort the list again.
   */
  protected readonly options = computed(() =>
    (this.checkboxOptions() ?? []).toSorted((a, b) => a.text.value.localeCompare(b.text.value)),
  );

  constructor() {
    effect((onCleanup) => {
      const options = this.options();
      // The array becomes the parent of the controls, so that their changes and dirty marks reach
      // it.
      const boxes = new FormArray(options.map(({ checked }) => checked));
      const changes = boxes.valueChanges.pipe(
        debounceTime(500),
        filter(() => boxes.dirty),
      );
      const subscription = changes.subscribe(() => {
        // Reads the controls at the time of emission and follows the sorted order. Ticked boxes
        // that are disabled are included.
        this.optionsChanged.emit(options.filter(({ checked }) => checked.value).map(({ rid }) => rid.value));
      });
      // Runs before the effect starts over and when the component goes. A change still waiting in
      // the debounce is then dropped.
      onCleanup(() => {
        subscription.unsubscribe();
      });
    });
  }

  protected setAll(isOn: boolean): void {
    for (const { checked, forceDisabled } of this.options()) {
      // Boxes that already have the wanted state are skipped, so they don't become dirty.
      if (forceDisabled || checked.value === isOn) continue;
      // `setValue` alone leaves a control pristine, and the filter above would hold the change
      // back.
      checked.markAsDirty();
      checked.setValue(isOn);
    }
  }
}
