/*
 * Draws a multi-line text field that can grow with its text and holds a wheel capture while it has
 * the focus. What is typed goes through the form control of `TypedPart`, which decides when to
 * report it. Entering starts the capture, and leaving or destruction ends it, with `releaseWheel`
 * as the record of whether one is held.
 */
import { Component, DestroyRef, inject, input, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { AttributesDirective } from '../../attributes-directive';
import { toCssSize } from '../../to-css-size';
import { captureWheel } from '../capture-wheel';
import { TypedPart } from './typed-part';

@Component({
  selector: 'kpt-text-area',
  imports: [AttributesDirective, IonTextarea, ReactiveFormsModule],
  template: `
    <ion-textarea
      [formControl]="field"
      [readonly]="readOnly()"
      [placeholder]="placeholder() ?? ''"
      [autoGrow]="autoResizeEnabled()"
      [style.height]="toCssSize(height())"
      [style.--min-height]="toCssSize(minHeight()) || null"
      [style.maxHeight]="toCssSize(maxHeight())"
      [kptAttributes]="{ maxlength: maxLength() ?? null, ...spoken(), ...inputAttr() }"
      (ionFocus)="enter($event)"
      (ionBlur)="leave($event)"
      (ionChange)="report($event)"
      (keyup)="onKeyUpEmitCurrentValue($event)"
    />
  `,
})
export class TextAreaPart extends TypedPart {
  readonly maxLength = input<number | null>(null);
  readonly autoResizeEnabled = input(false);
  readonly height = input<string | number>();
  readonly minHeight = input<string | number>();
  readonly maxHeight = input<string | number>();

  protected readonly toCssSize = toCssSize;
  private readonly area = viewChild.required(IonTextarea);
  private releaseWheel: (() => void) | undefined;

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => this.releaseWheel?.());
  }

  protected override enter(event: Event): void {
    super.enter(event);
    // The native element comes through a promise, so the field may already be left when it
    // arrives; without the check a capture would start after `leave` had run. `??=` keeps a
    // release function that is still needed from being replaced.
    void this.area()
      .getInputElement()
      .then((area) => {
        if (this.isTyping()) this.releaseWheel ??= captureWheel(area);
      });
  }

  protected leave(event: Event): void {
    this.releaseWheel?.();
    // Cleared because `enter` captures only while nothing is stored here.
    this.releaseWheel = undefined;
    this.isTyping.set(false);
    this.textLeft.emit(this.about(event));
  }
}
