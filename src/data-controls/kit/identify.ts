/** What a set or map can compare: equal for records with the same content. */
export function identify(key: unknown): unknown {
  return typeof key === 'object' && key !== null ? JSON.stringify(key) : key;
}

/** `keys` less those that are also in `others`. */
export function without(keys: readonly unknown[], others: readonly unknown[]): unknown[] {
  const known = new Set(others.map(identify));
  return keys.filter((key) => !known.has(identify(key)));
}
