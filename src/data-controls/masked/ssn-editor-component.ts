/*
 * Binds the shared masked editor to a text box with a mask of three, two and four digits. The base
 * class does the rest: both focus events go straight to its handlers.
 */
import { Component, input } from '@angular/core';
import { EditorComponent } from '../kit/editor/editor-component';
import { MaskedEditor } from './masked-editor';

/** A social security number. */
@Component({
  selector: 'kpt-ssn-editor',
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
      [vReadOnly]="vReadOnly()"
      (focusedIn)="onFocusedIn()"
      (focusedOut)="onFocusedOut()"
    />
  `,
})
export class SsnEditorComponent extends MaskedEditor {
  readonly label = input('SSN');
  readonly vReadOnly = input(false);

  /**
   * Nine zeros, in step with `digits`; change the two together.
   */
  protected readonly ownMask = '000-00-0000';
  protected readonly digits = 9;
}
