/*
 * Chooses the mask from what is typed, not from the focus, so it stands apart from the
 * `MaskedEditor` family and sets no validators. The control's value runs through a signal into the
 * computed mask. When the focus leaves, the code is put into its final form and written back.
 */
import { Component, computed, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { startWith, switchMap } from 'rxjs';
import { hasDigit, hasLetter } from '../../app/base/helpers/string-helpers';
import type { Attributes } from '../kit/attributes-directive';
import { EditorComponent } from '../kit/editor/editor-component';

/** A US ZIP code or a Canadian postal code, told apart by the first character. */
@Component({
  selector: 'kpt-zipcode-editor',
  imports: [EditorComponent],
  template: `
    <kpt-editor
      editorType="dx-text-box"
      valueChangeEvent="input change keyup"
      [label]="label()"
      [control]="control()"
      [mask]="mask()"
      [inputAttr]="inputAttr()"
      [placeholder]="placeholder()"
      [renderLabel]="renderLabel()"
      [renderRequiredLabel]="renderRequiredLabel()"
      [forceDisabled]="forceDisabled()"
      [vReadOnly]="vReadOnly()"
      (focusedOut)="onFocusedOut()"
    />
  `,
})
export class ZipcodeEditorComponent {
  readonly control = input<FormControl<string | null>>(new FormControl(''));
  readonly label = input('Zip');
  readonly inputAttr = input<Attributes>({});
  readonly renderLabel = input(true);
  readonly placeholder = input('');
  readonly renderRequiredLabel = input(false);
  readonly forceDisabled = input(false);
  readonly vReadOnly = input(false);

  /**
   * `valueChanges` doesn't report the value a control already has, hence `startWith`. When the
   * host swaps the control, `switchMap` lets go of the old one.
   */
  private readonly code = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control.valueChanges.pipe(startWith(control.value)))),
  );
  protected readonly mask = computed(() => {
    // Blanks at the front don't count, so ' K1A' is still judged by its K.
    const first = this.code()?.trim().charAt(0);
    if (hasLetter(first)) return 'A0A 0A0';
    // With neither a letter nor a digit in front there is no mask, and the placeholder can show.
    return hasDigit(first) ? '00000' : null;
  });

  /** Adds the blank to a Canadian code that was typed before the mask appeared. */
  protected onFocusedOut(): void {
    const { value } = this.control();
    // 'k1a0b1' becomes 'K1A 0B1'. A code that already has its blank is only put in capitals, and
    // '12345' stays as it is.
    const code = value?.toUpperCase().replace(/^([A-Z]\d[A-Z])(\d[A-Z]\d)$/, '$1 $2');
    // Written only if something changed. This emits an event, so the host's listeners get the
    // final code.
    if (code && code !== value) this.control().setValue(code);
  }
}
