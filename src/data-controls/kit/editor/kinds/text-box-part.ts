/*
 * Draws a one-line text or password field, optionally with an input mask and a width that follows
 * the text. Keystrokes reach the form control of `TypedPart`, and `toValue` strips from them what
 * belongs to the mask before they are compared and reported. Leaving the field or pressing Enter
 * runs `complete`, which reports first and then emits through `refused` whether the mask is
 * filled. The width takes a path of its own: an effect measures the text and sets `widthTextBox`,
 * which then outranks the `width` input.
 */
import { afterRenderEffect, Component, computed, effect, input, signal, untracked, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { InputMaskDirective } from '../../../../app/shared/widgets/input-mask-directive';
import { type Attributes, AttributesDirective } from '../../attributes-directive';
import { KitIconComponent } from '../../kit-icon-component';
import { emptyMask, type MaskRules, readMask } from '../../mask';
import { asText } from '../../read-field';
import { toCssSize } from '../../to-css-size';
import type { EditorType } from '../editor-type';
import { fitWidth } from '../fit-width';
import { TypedPart } from './typed-part';

@Component({
  selector: 'kpt-text-box',
  imports: [AttributesDirective, InputMaskDirective, IonButton, IonInput, KitIconComponent, ReactiveFormsModule],
  host: { '[class]': "'styling-' + stylingMode()", '[hidden]': '!visible()' },
  template: `
    <ion-input
      [formControl]="field"
      [type]="type()"
      [clearOnEdit]="false"
      [readonly]="readOnly()"
      [placeholder]="shownPlaceholder()"
      [kptInputMask]="inputMask()"
      [placeholderChar]="maskChar()"
      [kptAttributes]="attributes()"
      (ionFocus)="enter($event)"
      (ionBlur)="leave($event)"
      (ionChange)="report($event)"
      (keyup)="onKeyUpEmitCurrentValue($event)"
      (keydown.enter)="handleEnterKeyPressed($event)"
    >
      @if (isPassword()) {
        @let button = passwordMode() === 'password' ? passwordEyeButton : passwordSlashButton;
        <ion-button
          slot="end"
          fill="clear"
          [attr.aria-label]="button.name"
          (pointerdown)="$event.preventDefault()"
          (click)="passwordMode.set(button.mode)"
        >
          <kpt-kit-icon [icon]="button.icon" />
        </ion-button>
      }
    </ion-input>
  `,
})
export class TextBoxPart extends TypedPart {
  readonly editorType = input<EditorType>();
  readonly mode = input('text');
  readonly mask = input<string | null>(null);
  readonly maskRules = input<MaskRules>();
  readonly maskChar = input('_');
  readonly maskInvalidMessage = input<string>();
  readonly useMaskedValue = input(true);
  readonly maxLength = input<number | null>(null);
  readonly stylingMode = input('outlined');
  readonly visible = input(true);
  readonly autoResizeEnabled = input(false);
  readonly maxWidth = input<string | number>();
  readonly containerElement = input<HTMLElement>();
  readonly containerSpace = input(0);

  protected readonly isPassword = computed(() => this.editorType() === 'dx-password');
  protected readonly passwordMode = signal<'password' | 'text'>('password');
  /**
   * `mode` is the state that a click leads to, not the present one: the eye is shown while the
   * text is hidden and switches to "text".
   */
  protected readonly passwordEyeButton = { icon: 'fa-duotone fa-eye', name: 'Show password', mode: 'text' } as const;
  protected readonly passwordSlashButton = {
    icon: 'fa-duotone fa-eye-slash',
    name: 'Hide password',
    mode: 'password',
  } as const;
  /**
   * A password field ignores `mode`. The cast only satisfies the template's type check, as `mode`
   * is a plain string.
   */
  protected readonly type = computed(() => (this.isPassword() ? this.passwordMode() : this.mode()) as 'text');
  protected readonly inputMask = computed(() => {
    const mask = this.mask();
    return mask ? readMask(mask, this.maskRules()) : null;
  });
  /**
   * Later entries win, so `maxlength` here outranks one in `inputAttr`. A password field drops
   * `inputAttr` altogether.
   */
  protected readonly attributes = computed<Attributes>(() => ({
    ...this.spoken(),
    ...(this.isPassword() ? { autocomplete: 'new-password' } : this.inputAttr()),
    maxlength: this.maxLength() ?? null,
  }));
  protected readonly shownPlaceholder = computed(() => {
    const mask = this.inputMask();
    return mask ? emptyMask(mask, this.maskChar()) : (this.placeholder() ?? '');
  });
  private readonly widthTextBox = signal<number | undefined>(undefined);
  /**
   * Until the first measurement `widthTextBox` is undefined and the host's `width` counts.
   */
  protected override readonly shownWidth = computed(() => toCssSize(this.widthTextBox() ?? this.width()));
  private readonly input = viewChild.required(IonInput);
  private widthTextBoxOrigin = 0;

  constructor() {
    super();
    effect(() => {
      // Read before the condition, so that the effect follows the value even while resizing is
      // off.
      const text = this.toText(this.value());
      if (this.autoResizeEnabled()) void this.autoResizeTextBox(text);
    });
    // Takes over what the mask has left of a pasted text, if the mask appears only with the first character.
    afterRenderEffect(() => {
      // An untouched field is left alone, as its text came from the host and not from typing.
      // `dirty` is no signal, so it is a change of mask that runs this again.
      if (!this.inputMask() || !this.field.dirty) return;
      untracked(() => {
        this.field.setValue(asText(this.input().value));
      });
    });
  }

  /** The text without the mask's placeholders, and without its fixed characters unless `useMaskedValue` is set. */
  protected override toValue(text: string): string {
    const mask = this.inputMask();
    if (!mask) return text;
    // Cuts at the first open place, skipping fixed characters that happen to equal `maskChar`.
    // With three digits, "-" and three digits, "123-4__" is cut at index 5 to "123-4"; without
    // `useMaskedValue` the "-" goes too, which leaves "1234".
    const end = mask.findIndex((entry, i) => typeof entry !== 'string' && text[i] === this.maskChar());
    const typed = end < 0 ? text : text.slice(0, end);
    if (this.useMaskedValue()) return typed;
    return mask.map((entry, i) => (typeof entry === 'string' ? '' : (typed[i] ?? ''))).join('');
  }

  protected leave(event: Event): void {
    // Read first, because a reset of the field in answer to the events below would clear `dirty`.
    const isTyped = this.field.dirty;
    this.complete(event);
    this.isTyping.set(false);
    this.textLeft.emit(this.about(event));
    if (isTyped) this.checkMask(); // checks again, because the host may have changed the text in answer to `textLeft`
  }

  /**
   * Runs on Enter as well as on leaving. The value is reported before the verdict on the mask, so
   * the host already has the text that the verdict is about.
   */
  protected override complete(event: Event): void {
    super.complete(event);
    if (this.field.dirty) this.checkMask();
  }

  /**
   * Emits null for an empty text, a full mask or no mask at all, since `every` is true for an
   * empty list. Otherwise it emits the message, or "" if there is none. "12" in a mask of seven
   * places fails at index 2, where the text is undefined.
   */
  private checkMask(): void {
    const [text, mask] = [asText(this.input().value), this.inputMask() ?? []];
    const fits = (entry: string | RegExp, i: number) =>
      typeof entry === 'string' ? text[i] === entry : ![undefined, this.maskChar()].includes(text[i]);
    this.refused.emit(text === '' || mask.every(fits) ? null : (this.maskInvalidMessage() ?? ''));
  }

  private async autoResizeTextBox(text: string): Promise<void> {
    const field = await this.input().getInputElement();
    // Keeps the first width that isn't 0 as the base for later measurements; taking it anew each
    // time would start from a width that this method itself has set. A field not laid out yet has
    // a width of 0 and is measured again next time.
    this.widthTextBoxOrigin ||= field.clientWidth;
    const limits = {
      maxWidth: this.maxWidth(),
      containerElement: this.containerElement(),
      containerSpace: this.containerSpace(),
    };
    this.widthTextBox.set(fitWidth(field, text, this.widthTextBoxOrigin, limits));
  }
}
