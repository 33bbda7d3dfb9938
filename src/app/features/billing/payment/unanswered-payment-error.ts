/** The payment was sent, and nobody can tell whether the money is taken. */
export class UnansweredPaymentError extends Error {
  constructor(cause: unknown) {
    super('The payment got no answer', { cause });
  }
}
