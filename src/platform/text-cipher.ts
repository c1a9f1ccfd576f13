/** Passphrase-based AES-256-CBC in the OpenSSL salted Base64 form. */
export interface TextCipher {
  encipher(text: string, passphrase: string): Promise<string>;
  decipher(text: string, passphrase: string): Promise<string>;
}
