/** A card's number has 14 to 19 digits, often in groups. */
const cardNumbers = /(?<!\d)(?!\d{20})(?:\d[ -]?){13,}\d/g;

/**
 * Addresses in a text, or in an error's, lose their query, and those that hold a whole page or file lose that: keys
 * travel there. Card numbers go, too: a service may repeat what it refuses.
 */
export function withoutSecrets<T>(message: T): T {
  if (typeof message === 'string')
    return message
      .replace(/\?[^\s=]+=\S*?(?=:?(?:\s|$))/g, '?…')
      .replace(/\bdata:\w+\/[^\s'")]+/g, 'data:…')
      .replace(cardNumbers, '…') as T;
  // Anything with a message: a failed request is no Error.
  const { name, message: text, stack } = (message ?? {}) as Partial<Error>;
  if (typeof text !== 'string' || withoutSecrets(text) === text) return message;
  return Object.assign(new Error(withoutSecrets(text)), { name, stack: withoutSecrets(stack) }) as T;
}
