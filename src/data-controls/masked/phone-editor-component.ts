/*
 * Adds to the shared masked editor the caret handling and the outputs that tell a host about focus
 * and the Enter key. On entering and on leaving, the base class changes the mask first, and
 * `stateChanged` follows in a later task.
 */
import { Component, input, output } from '@angular/core';
import { EditorComponent } from '../kit/editor/editor-component';
import type { KitEvent } from '../kit/kit-event';
import { MaskedEditor } from './masked-editor';

/** A North American phone number of ten digits. */
@Component({
  selector: 'kpt-phone-editor',
  imports: [EditorComponent],
  template: `
    <kpt-editor
      editorType="dx-text-box"
      valueChangeEvent="input change keyup focusout"
      [label]="label()"
      [control]="control()"
      [mask]="mask()"
      [inputAttr]="inputAttr()"
      [placeholder]="placeholder()"
      [renderLabel]="renderLabel()"
      [vReadOnly]="vReadOnly()"
      [useMaskedValue]="useMaskedValue()"
      [renderRequiredLabel]="renderRequiredLabel()"
      [focusOnInit]="focusOnInit()"
      (focusedIn)="enter($event)"
      (focusedOut)="leave()"
      (enterKeyChange)="enterKeyChange.emit()"
    />
  `,
})
export class PhoneEditorComponent extends MaskedEditor {
  readonly label = input('Phone');
  readonly vReadOnly = input(false);
  readonly useMaskedValue = input(true);
  readonly renderRequiredLabel = input(false);
  readonly focusOnInit = input(false);
  readonly stateChanged = output();
  readonly enterKeyChange = output();

  /**
   * Its ten zeros must agree with `digits`, from which the base class builds the validator.
   */
  protected readonly ownMask = '(000) 000-0000';
  protected readonly digits = 10;

  /**
   * `stateChanged` carries no value, so a host can ask here after it.
   */
  controlIsEmpty(): boolean {
    return this.isEmpty();
  }

  protected enter({ element }: KitEvent): void {
    this.onFocusedIn();
    // The mask set above isn't in the DOM yet, so the caret is placed in a later task. Only an
    // empty field gets it moved to the start; in a filled one it stays where the user put it.
    setTimeout(() => {
      if (this.controlIsEmpty()) element.querySelector('input')?.setSelectionRange(0, 0);
      this.stateChanged.emit();
    });
  }

  protected leave(): void {
    this.onFocusedOut();
    // Deferred as in `enter`, so listeners run after the base class has cleared an empty field.
    setTimeout(() => {
      this.stateChanged.emit();
    });
  }
}
