import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { maskitoNumber, maskitoParseNumber, maskitoStringifyNumber } from '@maskito/kit';
import { InputMaskDirective } from '../../../../app/shared/widgets/input-mask-directive';
import { AttributesDirective } from '../../attributes-directive';
import { formatNumber, type NumberFormat } from '../../format-number';
import { KitIconComponent } from '../../kit-icon-component';
import { TypedPart } from './typed-part';

/** Drops commas instead of reading them as the decimal point: "1,500" is fifteen hundred. */
const written = { maximumFractionDigits: 15, thousandSeparator: '', decimalPseudoSeparators: [] };

/** Shows the number in the host's format, except while somebody types. */
@Component({
  selector: 'kpt-number-box',
  imports: [AttributesDirective, InputMaskDirective, IonInput, KitIconComponent, ReactiveFormsModule],
  template: `
    <ion-input
      inputmode="decimal"
      [formControl]="field"
      [readonly]="readOnly()"
      [placeholder]="placeholder() ?? ''"
      [kptInputMask]="mask()"
      [kptAttributes]="{ ...spoken(), ...inputAttr() }"
      (ionFocus)="enter($event)"
      (ionBlur)="leave($event)"
      (ionChange)="report($event)"
      (keyup)="onKeyUpEmitCurrentValue($event)"
      (keydown.enter)="handleEnterKeyPressed($event)"
      (keydown.arrowUp)="stepBy(1, $event)"
      (keydown.arrowDown)="stepBy(-1, $event)"
    >
      @if (showSpinButtons() && !readOnly()) {
        <!-- The arrow keys do the same. -->
        <span slot="end" class="spin" aria-hidden="true">
          <button type="button" tabindex="-1" [disabled]="disabled()" (click)="stepBy(1, $event)">
            <kpt-kit-icon icon="fa-chevron-up" />
          </button>
          <button type="button" tabindex="-1" [disabled]="disabled()" (click)="stepBy(-1, $event)">
            <kpt-kit-icon icon="fa-chevron-down" />
          </button>
        </span>
      }
    </ion-input>
  `,
})
export class NumberBoxPart extends TypedPart {
  readonly min = input<number | string>();
  readonly max = input<number | string>();
  readonly step = input<number | string>(1);
  readonly showSpinButtons = input(true);
  readonly format = input<NumberFormat>(null);
  readonly nullIfEmpty = input(false);

  protected readonly mask = computed(() => (this.isTyping() ? maskitoNumber(written) : null));

  protected override enter(event: Event): void {
    super.enter(event);
    this.field.reset(this.toText(this.value()), { emitEvent: false }); // shows the number without its format
  }

  protected leave(event: Event): void {
    this.complete(event);
    this.isTyping.set(false);
  }

  /** Fits the typed number between the limits. Numbers that the host sets aren't changed. */
  protected override complete(event: Event): void {
    if (!this.field.dirty) return;
    const typed = this.toValue(this.field.value);
    const value = typed === null ? null : this.fit(typed);
    if (value !== readNumber(this.told)) this.tellChange(value, event);
  }

  protected stepBy(direction: number, event: Event): void {
    event.preventDefault();
    if (this.readOnly() || this.disabled()) return;
    const step = Number(this.step()) * direction;
    const value = (this.isTyping() ? this.toValue(this.field.value) : readNumber(this.told)) ?? 0;
    const decimals = Math.max(countDecimals(step), countDecimals(value));
    const next = this.fit(Number((value + step).toFixed(decimals)));
    // a further step may start from here before `value` has changed
    this.field.setValue(this.toText(next), { emitEvent: false });
    this.tellChange(next, event);
  }

  protected override report(event?: Event): void {
    if (!this.isTyping()) return;
    if (!this.nullIfEmpty() || this.toValue(this.field.value) !== null) super.report(event);
    else if (this.told !== null) {
      this.told = null;
      this.chosen.emit({ ...this.about(event), value: null, previousValue: this.value() });
    }
  }

  protected override toText(value: unknown): string {
    const number = readNumber(value);
    if (number === null) return '';
    return this.isTyping() ? maskitoStringifyNumber(number, written) : formatNumber(number, this.format());
  }

  protected override toValue(text: string): number | null {
    const value = maskitoParseNumber(text, written);
    return isNaN(value) ? null : value;
  }

  private fit(value: number): number {
    const [min, max] = [this.min(), this.max()];
    return Math.min(Math.max(value, Number(min ?? -Infinity)), Number(max ?? Infinity));
  }
}

/** Reads a number that the host may have given as text. */
function readNumber(value: unknown): number | null {
  return value === null || value === undefined || value === '' || isNaN(Number(value)) ? null : Number(value);
}

function countDecimals(value: number): number {
  return /\.(\d+)$/.exec(String(value))?.[1]?.length ?? 0;
}
