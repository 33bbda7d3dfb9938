/** True also for zero and false, but not for the text "0". */
export function isEmptyOrBlank(value: unknown): boolean {
  return !value || (typeof value === 'string' && !value.trim());
}

export function isEmptyObject(value: object | null | undefined): boolean {
  return !value || Object.keys(value).length === 0;
}
