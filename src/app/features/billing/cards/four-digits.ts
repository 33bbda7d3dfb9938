/** A card's last digits or its expiry, to show; undefined where the practice has written them in another way. */
export function fourDigits(text: string | null | undefined): string | undefined {
  return /^\d{4}$/.exec(text ?? '')?.[0];
}
