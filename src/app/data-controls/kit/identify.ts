/** What sets and maps know a key by: records with the same content are the same key. */
export function identify(key: unknown): unknown {
  return typeof key === 'object' && key !== null ? JSON.stringify(key) : key;
}

/** The keys that aren't among the others. */
export function without(keys: readonly unknown[], others: readonly unknown[]): unknown[] {
  const known = new Set(others.map(identify));
  return keys.filter((key) => !known.has(identify(key)));
}
