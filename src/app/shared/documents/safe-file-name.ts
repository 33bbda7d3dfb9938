/** Turns any text into the name of a single file, which can't lead to another folder. */
export function safeFileName(name: string): string {
  const safe = name.replace(/[/\\\p{Cc}]/gu, '_');
  return ['', '.', '..'].includes(safe) ? '_' : safe;
}
