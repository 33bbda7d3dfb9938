/*
 * Shows longer text in a scrolling region, which can take the focus so that the keyboard can
 * scroll it. The region is named by the label, or "Text" without one.
 */
import { Component, computed, input } from '@angular/core';
import { asText } from '../kit/read-field';
import { PlainField } from './plain-field';

@Component({
  selector: 'kpt-plain-textarea',
  template: `
    <div class="tarnel-form-group field">
      @if (renderLabel()) {
        <label class="tarnel-control-label" for="Id">{{ label() }}</label>
      }
      <div class="kpt-scroll-view" tabindex="0" role="region" [attr.aria-label]="label() || 'Text'">
        <div class="text-area-zone">{{ text() }}</div>
      </div>
    </div>
  `,
})
export class PlainTextareaComponent extends PlainField {
  readonly dataField = input<unknown>();
  /**
   * Interpolated by the template, so markup in the value appears as plain characters.
   */
  protected readonly text = computed(() => asText(this.dataField()));
}
