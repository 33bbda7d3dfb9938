import { computed, Directive, effect, ElementRef, inject, input, signal } from '@angular/core';
import { NgControl } from '@angular/forms';
import { MaskitoDirective } from '@maskito/angular';
import { type MaskitoOptions, maskitoTransform } from '@maskito/core';
import { maskitoWithPlaceholder } from '@maskito/kit';
import { dropCountryCode, withoutCountryCode } from '../forms/country-code';
import { validationPatterns } from '../forms/validation-patterns';

/** One entry for each character: a fixed one, or a pattern for what may be typed there. */
export type InputMask = readonly (string | RegExp)[];

/** Keeps what is typed in the form of a mask: (123) 456-7890. Rules that no row of characters can say come as Maskito's own options. */
@Directive({ selector: 'ion-input[kptInputMask]', hostDirectives: [MaskitoDirective] })
export class InputMaskDirective {
  readonly kptInputMask = input<InputMask | MaskitoOptions | null | undefined>(null);
  /** False gives the control the text without the mask's own characters. */
  readonly useMaskValue = input(true);
  readonly placeholderChar = input('_');
  /** Shows the places that are still open. */
  readonly guide = input(true);
  /** Of the mask's own characters, those that the control gets all the same. */
  readonly charsToIncludeInValue = input<readonly string[]>([]);

  /** The number of a record is from abroad: cut to the mask, it would be somebody else's. */
  private readonly isFromAbroad = signal(false);

  private readonly options = computed<MaskitoOptions | null>(() => {
    const mask = this.kptInputMask();
    if (!mask) return null;
    if ('mask' in mask) return mask;
    const isForPhones = String(mask) === String(validationPatterns.phoneMask);
    if (isForPhones && this.isFromAbroad()) return null;
    const ownPreprocessors = isForPhones ? [dropCountryCode] : [];
    if (!this.guide()) return { mask: [...mask], preprocessors: ownPreprocessors };
    const empty = mask.map((entry) => (typeof entry === 'string' ? entry : this.placeholderChar())).join('');
    const { plugins, preprocessors, postprocessors } = maskitoWithPlaceholder(empty);
    return {
      mask: [...mask],
      plugins,
      preprocessors: [...ownPreprocessors, ...preprocessors],
      postprocessors: [
        ...postprocessors,
        (field) => (field.value === empty ? { value: '', selection: [0, 0] } : field),
      ],
    };
  });

  constructor() {
    const field = inject<ElementRef<HTMLIonInputElement>>(ElementRef).nativeElement;
    const binding = inject(NgControl, { self: true, optional: true });
    const engine = inject(MaskitoDirective);
    engine.elementPredicate.set(() => field.getInputElement());

    const accessor = binding?.valueAccessor;
    const write = accessor?.writeValue.bind(accessor);
    if (accessor)
      accessor.writeValue = (value: string | null) => {
        this.isFromAbroad.set(withoutCountryCode(value).replace(/\D/g, '').length > 10);
        write?.(this.conform(value)); // records that arrive later, too
      };

    effect((onCleanup) => {
      engine.options.set(this.options());
      field.value = this.conform(field.value);
      if (this.useMaskValue()) return;
      const bare = binding?.control?.valueChanges.subscribe(() => {
        binding.control?.setValue(this.strip(String(field.value)), { emitEvent: false, emitModelToViewChange: false });
      });
      onCleanup(() => bare?.unsubscribe());
    });
  }

  private conform(value: string | number | null | undefined): string {
    const [text, options] = [String(value ?? ''), this.options()];
    return text && options ? maskitoTransform(text, options) : text;
  }

  private strip(text: string): string {
    const mask = this.kptInputMask() ?? [];
    return [this.placeholderChar(), ...('mask' in mask ? [] : mask)]
      .filter((entry) => typeof entry === 'string' && !this.charsToIncludeInValue().includes(entry))
      .reduce<string>((rest, character) => rest.replaceAll(character, ''), text);
  }
}
