/** Base64 as it travels in links: "-", "_" and "," stand for "+", "/" and "=". */

const PLAIN: Record<string, string> = { '-': '+', _: '/', ',': '=' };
const SAFE: Record<string, string> = { '+': '-', '/': '_', '=': ',' };

export const toPlainBase64 = (text: string): string => text.replace(/[-_,]/g, (sign) => PLAIN[sign]);

export const toUrlSafeBase64 = (base64: string): string => base64.replace(/[+/=]/g, (sign) => SAFE[sign]);
