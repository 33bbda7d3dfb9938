const characters = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';

/** Twenty random characters. */
export function createSecret(): string {
  let secret = '';
  while (secret.length < 20) {
    const [random = 0] = crypto.getRandomValues(new Uint8Array(1));
    secret += characters.charAt(random % 64); // 62 and 63 give no character, so the loop draws again
  }
  return secret;
}
