/*
 * Checks the cipher against a text made by openssl itself, and against its own output, both with
 * the browser's AES and with the library that replaces it.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { OpensslCipher } from './openssl-cipher';

const cipher = new OpensslCipher();
const PASSPHRASE = 'c2FtcGxlLXBhc3NwaHJhc2U=';
const TEXT = '{"a":{"site_name":"Café №7 🏠"}}';
/** Made by `openssl enc -aes-256-cbc -md md5 -a -A`. */
const FROM_OPENSSL = 'U2FsdGVkX1/exy7iQSF5GsA/UCdQ6JBQq8BoYBSzCnWSG7j3FccXN61XDuSVRWuLrP8FKm6IlYwdbgUl2ANmVg==';

afterEach(() => vi.unstubAllGlobals());

describe('OpensslCipher', () => {
  it('reads what openssl wrote', async () => {
    expect(await cipher.decipher(FROM_OPENSSL, PASSPHRASE)).toBe(TEXT);
  });

  it('gives a new text each time, longer than one step of its work, and reads both', async () => {
    // 37 bytes times 20,000 make 740,000, so both the Base64 and its decoding take four steps. The
    // two texts differ by their random salts alone.
    const long = TEXT.repeat(20_000);
    const [first, second] = await Promise.all([cipher.encipher(long, PASSPHRASE), cipher.encipher(long, PASSPHRASE)]);
    expect(first).not.toBe(second);
    expect(await cipher.decipher(first, PASSPHRASE)).toBe(long);
    expect(await cipher.decipher(second, PASSPHRASE)).toBe(long);
  });

  it('writes the same form on a page without a secure address', async () => {
    const { getRandomValues } = crypto;
    // Without `subtle` the cipher falls back to the library. `getRandomValues` must stay bound, as
    // it fails when called on another object.
    vi.stubGlobal('crypto', { getRandomValues: getRandomValues.bind(crypto) });
    const text = await cipher.encipher(TEXT, PASSPHRASE);
    expect(await cipher.decipher(FROM_OPENSSL, PASSPHRASE)).toBe(TEXT);
    // From here the browser's own AES reads what the library wrote.
    vi.unstubAllGlobals();
    expect(await cipher.decipher(text, PASSPHRASE)).toBe(TEXT);
  });

  it('refuses a text that it cannot have written', async () => {
    // The first is not Base64 at all; the second decodes to 25 bytes, long enough, but without the
    // mark at the start.
    await expect(cipher.decipher('{"a":1}', PASSPHRASE)).rejects.toThrow();
    await expect(cipher.decipher(btoa('Something else altogether'), PASSPHRASE)).rejects.toThrow();
  });
});
