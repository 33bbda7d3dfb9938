/** A number counts pixels; anything else says itself what it is. */
export function toCssSize(size: string | number | null | undefined): string {
  if (size === null || size === undefined || size === '') return '';
  return isNaN(Number(size)) ? String(size) : `${String(size)}px`;
}
