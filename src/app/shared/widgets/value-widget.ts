import { booleanAttribute, computed, Directive, input, signal } from '@angular/core';
import type { ControlValueAccessor } from '@angular/forms';

/** What the widgets of a form share: a value that the form writes and the person changes. */
@Directive()
export abstract class ValueWidget<T> implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly inputDisabled = input(false, { transform: booleanAttribute });

  protected readonly value = signal<T | null>(null);
  protected readonly isDisabled = computed(() => this.inputDisabled() || this.isFormDisabled());
  private readonly isFormDisabled = signal(false);
  private reportChange: (value: T | null) => void = () => undefined;
  /** Tells the form that the field was left. Lists and calendars call it on closing: iPhones send no `blur` there. */
  protected reportTouch: () => void = () => undefined;

  writeValue(value: T | null): void {
    this.value.set(value);
  }

  registerOnChange(report: (value: T | null) => void): void {
    this.reportChange = report;
  }

  registerOnTouched(report: () => void): void {
    this.reportTouch = report;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isFormDisabled.set(isDisabled);
  }

  protected change(value: T | null): void {
    this.value.set(value);
    this.reportChange(value);
  }
}
