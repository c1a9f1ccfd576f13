import { breathe } from './breathe';
import type { TextCipher } from './text-cipher';

const MARK = new TextEncoder().encode('Salted__');
const SALT_LENGTH = 8;
const KEY_LENGTH = 32;
const VECTOR_LENGTH = 16;

/** Bytes turned to Base64 at a time: a multiple of 3, and a millisecond's work. */
const BASE64_STEP = 3 * 65_536;
const TEXT_STEP = 4 * 65_536;

/**
 * Reads and writes what `openssl enc -aes-256-cbc -md md5 -a -A` does. The derivation is weak by today's measure,
 * but the older list of sites has this form. Works in steps, so that the screen stays free meanwhile.
 */
export class OpensslCipher implements TextCipher {
  async encipher(text: string, passphrase: string): Promise<string> {
    const salt = crypto.getRandomValues(new Uint8Array(SALT_LENGTH));
    const aes = await aesFor(passphrase, salt);
    const secret = await aes.encrypt(new TextEncoder().encode(text));
    const whole = new Uint8Array(MARK.length + SALT_LENGTH + secret.length);
    whole.set(MARK);
    whole.set(salt, MARK.length);
    whole.set(secret, MARK.length + SALT_LENGTH);
    return toBase64(whole);
  }

  async decipher(text: string, passphrase: string): Promise<string> {
    const whole = await fromBase64(text);
    if (whole.length <= MARK.length + SALT_LENGTH || MARK.some((byte, index) => whole[index] !== byte))
      throw new Error('Not an enciphered text');
    const salt = whole.slice(MARK.length, MARK.length + SALT_LENGTH);
    const aes = await aesFor(passphrase, salt);
    const plain = await aes.decrypt(whole.subarray(MARK.length + SALT_LENGTH));
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(plain);
  }
}

interface Aes {
  encrypt(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array>;
  decrypt(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array>;
}

async function aesFor(passphrase: string, salt: Uint8Array): Promise<Aes> {
  const { key, vector } = await derive(passphrase, salt);
  // Browsers offer their own AES, off the main thread, only to pages from a secure address.
  if (!crypto.subtle) {
    const { cbc } = await import('@noble/ciphers/aes.js');
    return {
      encrypt: async (bytes) => cbc(key, vector).encrypt(bytes),
      decrypt: async (bytes) => cbc(key, vector).decrypt(bytes),
    };
  }
  const own = await crypto.subtle.importKey('raw', key, 'AES-CBC', false, ['encrypt', 'decrypt']);
  const how = { name: 'AES-CBC', iv: vector };
  return {
    encrypt: async (bytes) => new Uint8Array(await crypto.subtle.encrypt(how, own, bytes)),
    decrypt: async (bytes) => new Uint8Array(await crypto.subtle.decrypt(how, own, bytes)),
  };
}

/** OpenSSL's EVP_BytesToKey with MD5 and one round: each digest also covers the one before it. */
async function derive(passphrase: string, salt: Uint8Array) {
  const { md5 } = await import('@noble/hashes/legacy.js');
  const phrase = new TextEncoder().encode(passphrase);
  const bytes = new Uint8Array(KEY_LENGTH + VECTOR_LENGTH);
  let digest = new Uint8Array(0);
  for (let at = 0; at < bytes.length; at += digest.length) {
    digest = new Uint8Array(md5.create().update(digest).update(phrase).update(salt).digest());
    bytes.set(digest, at);
  }
  return { key: bytes.slice(0, KEY_LENGTH), vector: bytes.slice(KEY_LENGTH) };
}

async function toBase64(bytes: Uint8Array): Promise<string> {
  const parts: string[] = [];
  for (let at = 0; at < bytes.length; at += BASE64_STEP) {
    if (at) await breathe();
    parts.push(btoa(asciiOf(bytes.subarray(at, at + BASE64_STEP))));
  }
  return parts.join('');
}

function asciiOf(bytes: Uint8Array): string {
  const atOnce = 8192; // More arguments than this overflow the stack of some web views.
  let text = '';
  for (let at = 0; at < bytes.length; at += atOnce) text += String.fromCharCode(...bytes.subarray(at, at + atOnce));
  return text;
}

async function fromBase64(text: string): Promise<Uint8Array<ArrayBuffer>> {
  const packed = /\s/.test(text) ? text.replace(/\s+/g, '') : text;
  const bytes = new Uint8Array(Math.ceil((packed.length * 3) / 4));
  let length = 0;
  for (let at = 0; at < packed.length; at += TEXT_STEP) {
    if (at) await breathe();
    const part = atob(packed.slice(at, at + TEXT_STEP));
    for (let index = 0; index < part.length; index++) bytes[length++] = part.charCodeAt(index);
  }
  return bytes.slice(0, length);
}
