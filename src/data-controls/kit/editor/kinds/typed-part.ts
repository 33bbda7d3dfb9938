import { afterRenderEffect, Directive, effect, input, linkedSignal, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import type { Attributes } from '../../attributes-directive';
import type { KitEvent } from '../../kit-event';
import { asText } from '../../read-field';
import { EditorPart } from '../editor-part';

/** The base of fields that people type into. */
@Directive()
export abstract class TypedPart extends EditorPart {
  readonly placeholder = input<string>();
  readonly inputAttr = input<Attributes>();
  /**
   * On which browser events the value is reported: with "input" or "keyup" on every letter, otherwise when the field is
   * left.
   */
  readonly valueChangeEvent = input('input keyup');

  /** A text field was left: the value can be trimmed and written now. */
  readonly textLeft = output<KitEvent>();
  readonly enterKeyChange = output<KitEvent>();
  readonly keyPressEvent = output<KitEvent>();

  protected readonly field = new FormControl('', { nonNullable: true });
  protected readonly isTyping = signal(false);
  /** Keeps a refused text in the field, so that it can be corrected, until the host sets another value. */
  protected readonly isRefused = linkedSignal({ source: this.value, computation: () => false });
  /** The value last reported or set. `value` follows only when the page is drawn. */
  protected told: unknown;

  constructor() {
    super();
    let shown: unknown;
    // Runs after rendering, when a mask that changes with the value is already the new one.
    afterRenderEffect(() => {
      const value = this.value();
      const text = this.toText(value);
      const isOld = value === shown;
      shown = this.told = value;
      if (this.isRefused() || this.field.value === text) return;
      if (this.isTyping() && (isOld || this.toText(this.toValue(this.field.value)) === text)) return;
      this.field.reset(text, { emitEvent: false });
    });
    effect(() => {
      if (this.disabled()) this.field.disable({ emitEvent: false });
      else this.field.enable({ emitEvent: false });
    });
    this.field.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      if (/input|keyup/.test(this.valueChangeEvent())) this.report();
    });
  }

  override forgetRefused(): void {
    this.isRefused.set(false);
    this.field.reset(this.toText(this.value()), { emitEvent: false });
  }

  protected enter(event: Event): void {
    this.isTyping.set(true);
    this.focusIn.emit(this.about(event));
  }

  protected report(event?: Event): void {
    const value = this.toValue(this.field.value);
    if (value !== this.told) this.tellChange(value, event);
  }

  protected override tellChange(value: unknown, event?: Event): void {
    this.told = value;
    super.tellChange(value, event);
  }

  /** Called when the field is left or Enter is pressed. */
  protected complete(event: Event): void {
    if (this.field.dirty) this.report(event);
  }

  protected toText(value: unknown): string {
    return asText(value);
  }

  protected toValue(text: string): unknown {
    return text;
  }

  protected onKeyUpEmitCurrentValue(event: KeyboardEvent): void {
    this.keyPressEvent.emit({ ...this.about(event), value: this.toValue(this.field.value) });
  }

  protected handleEnterKeyPressed(event: Event): void {
    this.complete(event);
    this.enterKeyChange.emit({ ...this.about(event), value: this.toValue(this.field.value) });
  }
}
