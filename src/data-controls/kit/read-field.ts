/**
 * Where to find a value in an item: a field's name, a path ("address.city"), "this" for the item itself, or a function.
 */
export type FieldPath = string | ((item: unknown) => unknown);

export function readField(item: unknown, field: FieldPath): unknown {
  if (typeof field === 'function') return field(item);
  if (field === 'this' || field === '') return item;
  if (!field.includes('.')) return (item as Record<string, unknown> | null | undefined)?.[field];
  return field.split('.').reduce<unknown>((part, name) => (part as Record<string, unknown> | null)?.[name], item);
}

/** A value as text; empty for null and undefined. */
export function asText(value: unknown): string {
  if (value === null || value === undefined) return '';
  if (value instanceof Date) return value.toLocaleString();
  return typeof value === 'string' ? value : JSON.stringify(value);
}
