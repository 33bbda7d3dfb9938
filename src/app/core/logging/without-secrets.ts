/** Addresses in a text, or in an error's, lose their query, and those that hold a whole page or file lose that: keys travel there. */
export function withoutSecrets<T>(message: T): T {
  if (typeof message === 'string')
    return message.replace(/\?[^\s=]+=\S*?(?=:?(?:\s|$))/g, '?…').replace(/\bdata:\w+\/[^\s'")]+/g, 'data:…') as T;
  // Anything with a message: a failed request is no Error.
  const { name, message: text, stack } = (message ?? {}) as Partial<Error>;
  if (typeof text !== 'string' || withoutSecrets(text) === text) return message;
  return Object.assign(new Error(withoutSecrets(text)), { name, stack: withoutSecrets(stack) }) as T;
}
