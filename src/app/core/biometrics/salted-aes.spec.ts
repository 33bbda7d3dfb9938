/*
 * Checks the encryption against a text that openssl made, in both directions. The ë takes two
 * bytes in UTF-8, so a mistake in the encoding would show.
 */
import { decrypt, encrypt } from './salted-aes';

// Made by: printf '%s' '{"accessToken":"Zoë"}' | openssl enc -aes-256-cbc -md md5 -base64 -A -pass
// pass:Abc123XyzAbc123Xyz99
const byOpenssl = 'U2FsdGVkX19cJTtRFJP8cRyoyM80CBNYYrH9PeyW2ynpSJcYbEsGTnO6xD7X+v5i';
const text = '{"accessToken":"Zoë"}';
const secret = 'Abc123XyzAbc123Xyz99';

it('writes and reads what openssl does, with a new salt each time', () => {
  expect(decrypt(byOpenssl, secret)).toBe(text);
  expect(decrypt(encrypt(text, secret), secret)).toBe(text);
  expect(encrypt(text, secret)).not.toBe(encrypt(text, secret));
  // Bytes 8 to 15 hold the salt, after the eight of the mark. With that salt in place of a random
  // one, the output must equal openssl's to the letter.
  const salt = Uint8Array.from(atob(byOpenssl), (character) => character.charCodeAt(0)).subarray(8, 16);
  const random = vi.spyOn(crypto, 'getRandomValues').mockReturnValue(salt);
  expect(encrypt(text, secret)).toBe(byOpenssl);
  random.mockRestore();
});
