/*
 * Shows a value that can't be edited but can still be marked as wrong, with the error text below
 * it. The host decides through `valid`; the errors only supply the wording, which the validation
 * handler produces.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { ValidationErrors } from '@angular/forms';
import { ValidationErrorHandler } from '../../app/shared/forms/validation-error-handler';
import { TextBoxPart } from '../kit/editor/kinds/text-box-part';

/**
 * Shared by all instances on the page, so that each gets an id of its own, beginning with
 * `readonly-1-message`.
 */
let fields = 0;

@Component({
  selector: 'kpt-readonly',
  imports: [TextBoxPart],
  template: `
    <div class="tarnel-form-group field" [class.wrong]="!valid()">
      @if (label()) {
        <label class="tarnel-control-label" for="Id">{{ label() }}</label>
      }
      <kpt-text-box
        class="cut"
        [label]="label() || 'Value'"
        [value]="value()"
        [hint]="hint() ?? ''"
        [valid]="valid()"
        [readOnly]="true"
        [messageId]="messageId"
      />
      <p class="error" role="status" [id]="messageId">{{ message() }}</p>
    </div>
  `,
})
export class ReadonlyComponent {
  readonly label = input<string>();
  readonly value = input<unknown>();
  readonly hint = input<string>();
  readonly valid = input(true);
  readonly errors = input<ValidationErrors | null>();

  /**
   * Goes to both the text box and the paragraph, which ties the message to its field.
   */
  protected readonly messageId = `readonly-${String(++fields)}-message`;
  private readonly handler = inject(ValidationErrorHandler);
  /**
   * Errors are ignored as long as `valid` is true, so a host must set both.
   */
  protected readonly message = computed(() => (this.valid() ? '' : this.handler.getMessage(this.errors())));
}
