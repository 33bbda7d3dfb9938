import type { MaskitoOptions, MaskitoPreprocessor } from '@maskito/core';
import { maskitoNumber } from '@maskito/kit';

const typed = maskitoNumber({
  prefix: '$',
  thousandSeparator: '',
  decimalPseudoSeparators: [','], // accepts a comma, too: many phones' number pads have no point
  minimumFractionDigits: 2, // keeps the point: without it, cents would become dollars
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

/** For `kptInputMask`: an amount in US dollars. No thousands separators, since a typed comma is the decimal point. */
export const amountMask: MaskitoOptions = { ...typed, preprocessors: [ungroup, ...typed.preprocessors] };

/** The number in an amount field, or 0. */
export function readAmount(text: string | null): number {
  return Number(text?.replace(/[^\d.-]/g, '')) || 0;
}

/** Removes the thousands separators of a pasted amount like "$1,450.00" or "1.450,00". */
function withoutGroups(text: string): string {
  if (/^\D*\d{1,3}(,\d{3})+(\.\d*)?\s*$/.test(text)) return text.replaceAll(',', '');
  if (/^\D*\d{1,3}(\.\d{3})+,\d*\s*$/.test(text)) return text.replaceAll('.', '');
  return text;
}
