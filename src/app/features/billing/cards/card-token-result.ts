/** What the card processor gives in exchange for a card's number. */
export interface CardTokenResult {
  readonly token: string;
  readonly last4Digits?: string | undefined;
  /** "MMYY" */
  readonly expirationDate: string;
}
