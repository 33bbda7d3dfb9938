import type { MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { maskitoNumber } from '@maskito/kit';

const typed = maskitoNumber({
  prefix: '$',
  thousandSeparator: '',
  decimalPseudoSeparators: [','], // many phones offer no point
  minimumFractionDigits: 2, // else the digits after a deleted point would count as dollars
  maximumFractionDigits: 2,
  min: 0,
});

const ungroup: MaskitoPreprocessor = ({ elementState: { value, selection }, data }) => {
  const ungrouped = withoutGroups(value);
  const end = ungrouped.length;
  return {
    elementState: { value: ungrouped, selection: ungrouped === value ? selection : [end, end] },
    data: withoutGroups(data),
  };
};

/** For `kptInputMask`: an amount in US dollars, without grouping, since a typed comma is the decimal point. */
export const amountMask: MaskitoOptions = { ...typed, preprocessors: [ungroup, ...typed.preprocessors] };

/** What an amount field's text stands for; 0 where it holds no number. */
export function readAmount(text: string | null): number {
  return Number(text?.replace(/[^\d.-]/g, '')) || 0;
}

/** A pasted amount may be written "$1,450.00" or "1.450,00". */
function withoutGroups(text: string): string {
  if (/^\D*\d{1,3}(,\d{3})+(\.\d*)?\s*$/.test(text)) return text.replaceAll(',', '');
  if (/^\D*\d{1,3}(\.\d{3})+,\d*\s*$/.test(text)) return text.replaceAll('.', '');
  return text;
}
