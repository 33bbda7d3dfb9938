/** Zero and false are empty too; the text "0" is not. */
export function isEmptyOrBlank(value: unknown): boolean {
  return !value || (typeof value === 'string' && !value.trim());
}

export function isEmptyObject(value: object | null | undefined): boolean {
  return !value || Object.keys(value).length === 0;
}
