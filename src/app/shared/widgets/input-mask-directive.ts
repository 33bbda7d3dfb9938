import { computed, Directive, effect, ElementRef, inject, input } from '@angular/core';
import { NgControl } from '@angular/forms';
import { MaskitoDirective } from '@maskito/angular';
import { type MaskitoOptions, maskitoPipe, type MaskitoPreprocessor, maskitoTransform } from '@maskito/core';
import { maskitoWithPlaceholder } from '@maskito/kit';
import { dropCountryCode, isFromAbroad, textWith, withoutCountryCode } from '../forms/country-code';
import { validationPatterns } from '../forms/validation-patterns';

/** One entry for each character: a fixed one, or a pattern for what may be typed there. */
export type InputMask = readonly (string | RegExp)[];

/** Formats what is typed by a mask, as in (123) 456-7890. Also takes Maskito's own options. */
@Directive({ selector: 'ion-input[kptInputMask]', hostDirectives: [MaskitoDirective] })
export class InputMaskDirective {
  readonly kptInputMask = input<InputMask | MaskitoOptions | null | undefined>(null);
  /** False gives the control the text without the mask's own characters. */
  readonly useMaskValue = input(true);
  readonly placeholderChar = input('_');
  /** Shows `placeholderChar` where characters are missing. */
  readonly guide = input(true);
  /** Fixed characters of the mask that the control gets even if `useMaskValue` is false. */
  readonly charsToIncludeInValue = input<readonly string[]>([]);

  /** How a number with more than ten digits begins: without a plus, only its length shows that it is from abroad. */
  private longStart = '';

  private readonly options = computed<MaskitoOptions | null>(() => {
    const mask = this.kptInputMask();
    if (!mask) return null;
    if ('mask' in mask) return mask;
    const options = this.guide() ? withGuide(mask, this.placeholderChar()) : { mask: [...mask] };
    return String(mask) === String(validationPatterns.phoneMask) ? this.forPhones(options) : options;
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
        this.longStart = startOfLong(value);
        write?.(this.conform(value)); // also formats records that arrive later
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

  /** Takes the country code off. Numbers from abroad stay whole: cut to the mask, they would be somebody else's. */
  private forPhones({ plugins = [], preprocessors = [], postprocessors = [] }: MaskitoOptions): MaskitoOptions {
    // By `longStart` a number still counts as foreign when the patient deletes digits to correct it.
    const isForeign = (text: string) =>
      isFromAbroad(text) || (this.longStart !== '' && digitsOf(text).startsWith(this.longStart));
    const finish = maskitoPipe(postprocessors);
    return {
      mask: ({ value }) => (isForeign(value) ? /^.*$/ : validationPatterns.phoneMask),
      plugins,
      preprocessors: [this.noticeLong, dropCountryCode, ...preprocessors],
      postprocessors: [
        (field, before) => {
          const finished = finish(field, before); // called for every number, since the guide remembers the last text
          const isLeft = isForeign(field.value);
          this.longStart = isLeft ? startOfLong(field.value) || this.longStart : '';
          return isLeft ? field : finished;
        },
      ],
    };
  }

  /** Sets `longStart` for pasted or autofilled numbers. US numbers are as long only with an extension. */
  private readonly noticeLong: MaskitoPreprocessor = ({ elementState, data }) => {
    const added = data || elementState.value;
    if (startOfLong(added) && !/[\p{L}#,;]/u.test(added)) this.longStart = startOfLong(textWith(data, elementState));
    return { elementState, data };
  };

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

const digitsOf = (text: string) => text.replace(/\D/g, '');

function startOfLong(phone: string | null): string {
  const digits = digitsOf(withoutCountryCode(phone));
  return digits.length > 10 ? digits.slice(0, 2) : '';
}

/** Shows `placeholderChar` where characters are missing, but not in an empty field. */
function withGuide(mask: InputMask, placeholderChar: string): MaskitoOptions {
  const empty = mask.map((entry) => (typeof entry === 'string' ? entry : placeholderChar)).join('');
  const { plugins, preprocessors, postprocessors } = maskitoWithPlaceholder(empty);
  return {
    mask: [...mask],
    plugins,
    preprocessors,
    postprocessors: [...postprocessors, (field) => (field.value === empty ? { value: '', selection: [0, 0] } : field)],
  };
}
