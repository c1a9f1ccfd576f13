import type { TextTable } from './text-table';

/** The phone's Keychain or Keystore. */
export interface SecretTexts {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, text: string): Promise<void>;
  removeItem(key: string): Promise<void>;
}

/** What the plain table holds in a secret's place. */
const ELSEWHERE = '"kept by the device"';

/**
 * Keeps some keys out of the plain table. The mark left there says that a secret belongs to this installation:
 * a Keychain outlives the app, and a new installation must not sign in with the old one's tokens.
 */
export class GuardedTable implements TextTable {
  constructor(
    private readonly plain: TextTable,
    private readonly secrets: SecretTexts,
    private readonly secretKeys: readonly string[],
  ) {}

  open(): Promise<void> {
    return this.plain.open();
  }

  async read(key: string): Promise<unknown> {
    const text = await this.plain.read(key);
    if (!this.secretKeys.includes(key) || text === null || text === undefined) return text;
    if (text === ELSEWHERE) return this.secrets.getItem(key);
    // Written by an older version; should the move fail, the next read tries again.
    await this.write(key, String(text)).catch(() => undefined);
    return text;
  }

  async write(key: string, text: string): Promise<void> {
    if (!this.secretKeys.includes(key)) return this.plain.write(key, text);
    await this.secrets.setItem(key, text);
    await this.plain.write(key, ELSEWHERE);
  }

  /** No secret is a list. */
  append(key: string, item: string): Promise<void> {
    return this.plain.append(key, item);
  }

  async remove(key: string): Promise<void> {
    await this.plain.remove(key);
    if (this.secretKeys.includes(key)) await this.secrets.removeItem(key);
  }
}
