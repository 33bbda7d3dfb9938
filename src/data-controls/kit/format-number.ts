/** Options for `Intl.NumberFormat`, or a function of the host's. */
export type NumberFormat = Intl.NumberFormatOptions | ((value: number) => string) | null | undefined;

export function formatNumber(value: number, format: NumberFormat): string {
  if (typeof format === 'function') return format(value);
  return format ? new Intl.NumberFormat('en-US', format).format(value) : String(value);
}
