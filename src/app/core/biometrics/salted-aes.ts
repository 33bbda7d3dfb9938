import { cbc } from '@noble/ciphers/aes.js';
import { md5 } from '@noble/hashes/legacy.js';

// Encrypts as `openssl enc -aes-256-cbc -md md5 -base64 -A` does: phones hold texts in this format.
const mark = new TextEncoder().encode('Salted__');
const saltLength = 8;

export function encrypt(text: string, passPhrase: string): string {
  const salt = crypto.getRandomValues(new Uint8Array(saltLength));
  const encrypted = cipher(passPhrase, salt).encrypt(new TextEncoder().encode(text));
  return btoa(Array.from([...mark, ...salt, ...encrypted], (byte) => String.fromCharCode(byte)).join(''));
}

export function decrypt(text: string, passPhrase: string): string {
  const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0)).subarray(mark.length);
  const decrypted = cipher(passPhrase, bytes.subarray(0, saltLength)).decrypt(bytes.subarray(saltLength));
  return new TextDecoder().decode(decrypted);
}

/** The first two digests are the key, the third is the initialisation vector. */
function cipher(passPhrase: string, salt: Uint8Array) {
  const digest = (previous: Iterable<number> = []) =>
    md5(Uint8Array.of(...previous, ...new TextEncoder().encode(passPhrase), ...salt));
  const first = digest();
  const second = digest(first);
  return cbc(Uint8Array.of(...first, ...second), digest(second));
}
