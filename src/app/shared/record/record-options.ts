import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { from } from 'rxjs';
import type { GeographyData } from '../../api/portal/practice-configuration';
import { EnumTranslationService } from '../../base/helpers/enum-translation-service';
import { ListOption } from '../../base/helpers/list-option';

const sameText = (text: string) => new ListOption(text, text);

/** The record stores the texts of both lists, so they stay English. */
export const PronounOptions = ['He/Him', 'She/Her', 'They/Them', 'Not Selected'].map(sameText);

export const GenderIdentityOptions = [
  'Male',
  'Female',
  'Transgender Male',
  'Transgender Female',
  'Transgender (as non-binary)',
  'Non-binary',
  'Gender-queer',
  'Two-spirit',
  'Questioning/not sure',
  'Choose not to disclose',
].map(sameText);

/** The same options, with translated texts. */
export function genderIdentityOptions(): ListOption<string>[] {
  const texts = inject(TranslateService);
  return GenderIdentityOptions.map(({ value, text }) => new ListOption(value, texts.instant(text) as string));
}

/** The values of an enumeration in the patient's language: `enumOptions(SexEnum, 'SexEnum')`. */
export function enumOptions<T extends string>(enumeration: Record<string, T>, name: string): Signal<ListOption<T>[]> {
  return toSignal(from(inject(EnumTranslationService).getEnumData(enumeration, name)), { initialValue: [] });
}

/** States and provinces, after an empty entry. */
export function stateOptions(states: GeographyData | null | undefined): ListOption<string>[] {
  return [new ListOption('', ''), ...Object.entries(states ?? {}).map(([code, name]) => new ListOption(code, name))];
}
