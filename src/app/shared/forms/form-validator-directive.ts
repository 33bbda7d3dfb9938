import { computed, Directive, inject, signal } from '@angular/core';
import { type AbstractControl, FormArray, FormGroup, NG_VALIDATORS, type Validator } from '@angular/forms';
import { filter, take } from 'rxjs';
import { pressEnded } from '../../base/helpers/press-ended';
import { EnterGoesOnDirective } from './enter-goes-on-directive';
import { writeError } from './form-validator';
import { ValidationErrorHandler } from './validation-error-handler';

/** Gives each invalid field the text to show below it, as the error `errorMessage`. */
@Directive({
  selector: '[kptFormValidator]',
  host: { '(input)': 'isTyping.set(true)', '(change)': 'isTyping.set(false)', '(focusout)': 'leave()' },
  hostDirectives: [EnterGoesOnDirective],
  providers: [{ provide: NG_VALIDATORS, useExisting: FormValidatorDirective, multi: true }],
})
export class FormValidatorDirective implements Validator {
  /**
   * Whether the patient is typing or pressing something. No new error appears then: it could move what is being
   * pressed.
   */
  readonly isBusy = computed(() => this.isTyping() || this.isPressed());
  /** True from the first key until the field is left or Enter is pressed. */
  protected readonly isTyping = signal(false);
  private readonly isPressed = signal(false);
  private readonly texts = inject(ValidationErrorHandler);

  /** Runs after the form's own validators, whose messages are in the fields by then. */
  validate(form: AbstractControl): null {
    for (const field of getFields(form)) {
      if (field.pending)
        field.statusChanges.pipe(filter(isSettled), take(1)).subscribe(() => {
          this.label(field);
        });
      else this.label(field);
    }
    return null;
  }

  protected async leave(): Promise<void> {
    this.isTyping.set(false);
    this.isPressed.set(true);
    await pressEnded();
    this.isPressed.set(false);
  }

  private label(field: AbstractControl): void {
    if (!field.invalid) return;
    const text = this.texts.getMessage(field.errors);
    writeError(field, 'errorMessage', text === 'Invalid' ? undefined : text);
  }
}

const isSettled = (status: string) => status !== 'PENDING';

function getFields(control: AbstractControl): AbstractControl[] {
  const isBranch = control instanceof FormGroup || control instanceof FormArray;
  return isBranch ? Object.values<AbstractControl>(control.controls).flatMap(getFields) : [control];
}
