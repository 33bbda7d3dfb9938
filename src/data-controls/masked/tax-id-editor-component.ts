/*
 * Binds the shared masked editor to a text box with a mask of two and seven digits. Masking on
 * focus and validation come from the base class, and there is no read-only input here.
 */
import { Component, input } from '@angular/core';
import { EditorComponent } from '../kit/editor/editor-component';
import { MaskedEditor } from './masked-editor';

/** A company's tax id. Its label says "SSN" by default, as host pages expect. */
@Component({
  selector: 'kpt-tax-id-editor',
  imports: [EditorComponent],
  template: `
    <kpt-editor
      editorType="dx-text-box"
      [label]="label()"
      [control]="control()"
      [mask]="mask()"
      [inputAttr]="inputAttr()"
      [placeholder]="placeholder()"
      [renderLabel]="renderLabel()"
      (focusedIn)="onFocusedIn()"
      (focusedOut)="onFocusedOut()"
    />
  `,
})
export class TaxIdEditorComponent extends MaskedEditor {
  readonly label = input('SSN');

  /**
   * Has as many zeros as `digits` says.
   */
  protected readonly ownMask = '00-0000000';
  protected readonly digits = 9;
}
