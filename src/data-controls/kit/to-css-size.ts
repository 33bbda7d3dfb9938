/** A CSS length: numbers are pixels, texts stay as they are. */
export function toCssSize(size: string | number | null | undefined): string {
  if (size === null || size === undefined || size === '') return '';
  return isNaN(Number(size)) ? String(size) : `${String(size)}px`;
}
