/** The item with this value, or for a list of values all their items, in the order of `source`. */
export function findChosen(value: unknown, source: readonly unknown[] | undefined, valueExpr: string): unknown {
  if (valueExpr === 'this') return value ?? null;
  if (!source || !valueExpr || valueExpr.includes('.')) return undefined;
  const keyOf = (item: unknown) => (item as Record<string, unknown> | null)?.[valueExpr];
  if (Array.isArray(value)) return source.filter((item) => value.includes(keyOf(item)));
  return source.find((item) => keyOf(item) === value) ?? null;
}
