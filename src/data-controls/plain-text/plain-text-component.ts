/*
 * Picks one of three read-only views for a value and draws the label above it. `textarea` is
 * tested first, then `format`, and the text box takes what remains. Inputs that the chosen view
 * has no use for are ignored.
 */
import { Component, input } from '@angular/core';
import type { NumberFormat } from '../kit/format-number';
import type { FieldPath } from '../kit/read-field';
import { PlainTextNumberComponent } from './plain-text-number-component';
import { PlainTextareaComponent } from './plain-textarea-component';
import { PlainTextboxComponent } from './plain-textbox-component';

@Component({
  selector: 'kpt-plain-text',
  imports: [PlainTextareaComponent, PlainTextboxComponent, PlainTextNumberComponent],
  template: `
    <div class="tarnel-form-group">
      @if (renderLabel()) {
        <label class="tarnel-control-label" for="Id">{{ label() }}</label>
      }
      @if (textarea()) {
        <kpt-plain-textarea [dataField]="dataField()" [label]="label()" [controlClassName]="controlClassName()" />
      } @else if (format()) {
        <kpt-plain-text-number
          [dataField]="dataField()"
          [format]="format()"
          [label]="label()"
          [controlClassName]="controlClassName()"
        />
      } @else {
        <kpt-plain-textbox
          [dataField]="dataField()"
          [dataSource]="dataSource()"
          [valueExpr]="valueExpr()"
          [displayExpr]="displayExpr()"
          [mode]="mode()"
          [hint]="hint()"
          [mask]="mask()"
          [label]="label()"
          [controlClassName]="controlClassName()"
        />
      }
    </div>
  `,
})
export class PlainTextComponent {
  readonly dataField = input<unknown>();
  readonly label = input('Data');
  /**
   * Applies to the label drawn here. It isn't passed on, so the inner views keep their own default
   * of false and the label doesn't appear twice.
   */
  readonly renderLabel = input(true);
  readonly mode = input('text');
  readonly mask = input<string | null>();
  readonly hint = input<string>();
  /**
   * Typed loosely because only its truthiness counts: even the text 'false' selects the text area.
   */
  readonly textarea = input<unknown>();
  /**
   * Any truthy format leads to the number view; null leaves the choice to the text box.
   */
  readonly format = input<NumberFormat>(null);
  /**
   * Used by the text box alone, together with the two expressions below, so it has no effect once
   * `textarea` or `format` is set.
   */
  readonly dataSource = input<readonly unknown[] | null>(null);
  readonly valueExpr = input<FieldPath>('key');
  readonly displayExpr = input<FieldPath>('name');
  readonly controlClassName = input('plain-text');
}
