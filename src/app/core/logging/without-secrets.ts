/** Card numbers: 14 to 19 digits, often in groups. */
const cardNumbers = /(?<!\d)(?!\d{20})(?:\d[ -]?){13,}\d/g;

/**
 * Removes secrets from a text or an error: the queries of addresses, the content of `data:` addresses, and card
 * numbers.
 */
export function withoutSecrets<T>(message: T): T {
  if (typeof message === 'string')
    return message
      .replace(/\?[^\s=]+=\S*?(?=:?(?:\s|$))/g, '?…')
      .replace(/\bdata:\w+\/[^\s'")]+/g, 'data:…')
      .replace(cardNumbers, '…') as T;
  // Takes anything with a message, since a failed request is no `Error`.
  const { name, message: text, stack } = (message ?? {}) as Partial<Error>;
  if (typeof text !== 'string' || withoutSecrets(text) === text) return message;
  return Object.assign(new Error(withoutSecrets(text)), { name, stack: withoutSecrets(stack) }) as T;
}
