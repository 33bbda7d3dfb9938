const characters = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/** Twenty characters, each as likely as any other. */
export function createSecret(): string {
  let secret = '';
  while (secret.length < 20) {
    const [random = 0] = crypto.getRandomValues(new Uint8Array(1));
    secret += characters.charAt(random % 64); // of 64 numbers, two have no character and are drawn again
  }
  return secret;
}
