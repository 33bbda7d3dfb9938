type Text = string | null | undefined;

export function hasLetter(text: Text): boolean {
  return /[a-z]/i.test(text ?? '');
}

export function hasDigit(text: Text): boolean {
  return /\d/.test(text ?? '');
}

/** "Suite 12B, floor 3" gives 12. */
export function firstInteger(text: Text): number | null {
  const digits = /\d+/.exec(text ?? '');
  return digits && Number(digits[0]);
}
