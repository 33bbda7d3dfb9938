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

/** Compares without capitals and blanks, which some mail apps and keyboards add. */
export function isSameEmail(one: string, other: string): boolean {
  return one.trim().toLowerCase() === other.trim().toLowerCase();
}

/** Removes accents and capitals: "dang" finds "Đặng". */
export function toPlain(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().replaceAll('đ', 'd');
}
