import type { MaskitoOptions } from '@maskito/core';

const numericZipMask = [/\d/, /\d/, /\d/, /\d/, /\d/];
const alphaNumericZipMask = [/[a-z]/i, /\d/, /[a-z]/i, ' ', /\d/, /[a-z]/i, /\d/];

/** For `kptInputMask`: a code that begins with a letter is Canadian, any other is a US zip code. */
export const zipMask: MaskitoOptions = {
  mask: ({ value }) => (/^[a-z]/i.test(value) ? alphaNumericZipMask : numericZipMask),
};
