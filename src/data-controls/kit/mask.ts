/** What may be typed for each character of a mask. Any other character, or one after a backslash, stands for itself. */
const rules: Readonly<Record<string, RegExp>> = {
  '0': /\d/,
  '9': /[\d ]/,
  '#': /[\d +-]/,
  L: /\p{L}/u,
  C: /\S/,
  c: /./,
  A: /[\p{L}\d]/u,
  a: /[\p{L}\d ]/u,
};

export type MaskRules = Readonly<Record<string, RegExp | string>>;

/** A fixed character, or a pattern for the one that may be typed there. */
export type MaskEntry = string | RegExp;

/** Turns a mask like "(000) 000-0000" into the entries that `kptInputMask` takes. */
export function readMask(mask: string, own: MaskRules = {}): readonly MaskEntry[] {
  return [...mask.matchAll(/\\(.)|(.)/gs)].map(([, literal, sign = '']) => {
    if (literal !== undefined) return literal;
    const rule = own[sign] ?? rules[sign];
    return typeof rule === 'string' ? new RegExp(`[${rule.replace(/[\\\]^-]/g, '\\$&')}]`) : (rule ?? sign);
  });
}

/** What the field shows before anything is typed: "(___) ___-____". */
export function emptyMask(mask: readonly MaskEntry[], open: string): string {
  return mask.map((entry) => (typeof entry === 'string' ? entry : open)).join('');
}
