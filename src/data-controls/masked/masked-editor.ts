/*
 * Holds what the masked editors share: their inputs, the current mask and the validation of the
 * control. A subclass supplies its mask and number of digits, and its template must contain a
 * `kpt-editor` and pass the focus events on to the two handlers here. An effect sets the
 * validation up again whenever the control or `required` changes.
 */
import { Directive, effect, input, signal, untracked, viewChild } from '@angular/core';
import { FormControl } from '@angular/forms';
import { digitMinValidator, isMissing, requiredValidator } from '../../app/shared/forms/control-validators';
import type { Attributes } from '../kit/attributes-directive';
import { EditorComponent } from '../kit/editor/editor-component';

/** The mask shows while the field has the focus or a value, the placeholder otherwise. */
@Directive()
export abstract class MaskedEditor {
  readonly control = input<FormControl<string | null>>(new FormControl(''));
  readonly inputAttr = input<Attributes>({});
  readonly required = input(false);
  readonly placeholder = input('');
  readonly renderLabel = input(true);

  protected readonly mask = signal<string | null>(null);
  protected abstract readonly ownMask: string;
  protected abstract readonly digits: number;
  private readonly editor = viewChild.required(EditorComponent);

  constructor() {
    effect(() => {
      // Both inputs are read here so that the effect tracks them. The cast allows for a host that
      // passes null in spite of the type.
      const [control, isRequired] = [this.control() as FormControl<string | null> | null, this.required()];
      // Signals read during the setup, such as the editor query, must not trigger the effect
      // again.
      untracked(() => {
        if (control) this.configureValidation(control, isRequired);
      });
    });
  }

  protected onFocusedIn(): void {
    this.mask.set(this.ownMask);
  }

  protected onFocusedOut(): void {
    if (!this.isEmpty()) return;
    this.mask.set(null);
    // Drops leftover mask characters, without an event, so that the host's value listeners don't
    // take it for an edit.
    this.control().setValue('', { emitEvent: false });
  }

  /** Sets the control's validators, in place of any of the host's. */
  private configureValidation(control: FormControl<string | null>, isRequired: boolean): void {
    control.setValidators([digitMinValidator(this.digits), ...(isRequired ? [requiredValidator] : [])]);
    // New validators don't change the status until it is computed again.
    control.updateValueAndValidity({ emitEvent: false });
    // The update above emits nothing, so the editor is told directly.
    this.editor().onChangeSyncValidation();
    // A control that arrives with a value shows its mask without waiting for the focus.
    if (!this.isEmpty()) this.mask.set(this.ownMask);
  }

  /** True also if there are only the mask's fixed characters. */
  protected isEmpty(): boolean {
    // A value of '--' leaves nothing after the replacement, and a null value reaches the check as
    // undefined.
    return isMissing(this.control().value?.replace(/[-()]/g, ''));
  }
}
