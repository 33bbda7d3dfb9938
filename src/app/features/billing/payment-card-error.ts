/*
 * Pairs the cause of a failed card change with a fixed English text, one for each of adding,
 * updating and deleting, and hands both to ExplainedError.
 */
import { ExplainedError } from '../../base/errors/errors';

/** A change of a card on file that failed. */
export class PaymentCardError extends ExplainedError {
  static addError(cause: unknown): PaymentCardError {
    return new PaymentCardError('There was an error adding the card: ', cause);
  }

  static updateError(cause: unknown): PaymentCardError {
    return new PaymentCardError('There was an error updating the card: ', cause);
  }

  static deleteError(cause: unknown): PaymentCardError {
    return new PaymentCardError('An error occurred while deleting the card: ', cause);
  }
}
