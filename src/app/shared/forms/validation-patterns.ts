export const validationPatterns = {
  usPhonePattern: /^[(]?\d{3}[-). ]?[ ]?\d{3}[-. ]?\d{4}$/,
  digitsOnlyPattern: /^[0-9]*$/,
  /** A US ZIP code or a Canadian postal code. */
  zipOrPostalCodePattern: /^[0-9]{5}$|^[A-Z][0-9][A-Z] ?[0-9][A-Z][0-9]$/i,
  /** Matches four digits anywhere in the text. */
  fourDigitsRunPattern: /(\d{4,})/,
  fiveDigitsPattern: /^\d{5}$/,
  /** For `kptInputMask`: (ddd) ddd-dddd. */
  phoneMask: ['(', /\d/, /\d/, /\d/, ')', ' ', /\d/, /\d/, /\d/, '-', /\d/, /\d/, /\d/, /\d/],
  /** For `kptInputMask`: ddd-dd-dddd. */
  ssnMask: [/\d/, /\d/, /\d/, '-', /\d/, /\d/, '-', /\d/, /\d/, /\d/, /\d/],
};

/** 8 to 40 characters with a capital, a small letter, and a digit or one of !@#$&*. */
export const passwordStrengthPattern = /^(?=.*[A-Z])(?=.*[a-z])(?=.*[0-9!@#$&*]).{8,40}$/;
