import type { MaskitoOptions } from '@maskito/core';

const numericZipMask = [/\d/, /\d/, /\d/, /\d/, /\d/];
const alphaNumericZipMask = [/[a-z]/i, /\d/, /[a-z]/i, ' ', /\d/, /[a-z]/i, /\d/];

/** For `kptInputMask`: the first character tells a Canadian postal code from a US zip code, also while one replaces the other. */
export const zipMask: MaskitoOptions = {
  mask: ({ value }) => (/^[a-z]/i.test(value) ? alphaNumericZipMask : numericZipMask),
};
