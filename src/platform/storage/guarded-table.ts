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
    // It lies in the clear; should the move fail, the next read tries again.
    await this.change(new Map([[key, String(text)]])).catch(() => undefined);
    return text;
  }

  /** No secret is part of a list of keys. */
  list(beginning: string, after: string, count: number): Promise<[string, unknown][]> {
    return this.plain.list(beginning, after, count);
  }

  async change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    const plain = new Map(texts);
    const secret = [...texts].filter(([key]) => this.secretKeys.includes(key));
    for (const [key, text] of secret) {
      if (text === null) continue;
      await this.secrets.setItem(key, text);
      plain.set(key, ELSEWHERE);
    }
    await this.plain.change(plain);
    for (const [key, text] of secret) if (text === null) await this.secrets.removeItem(key);
  }

  /** No secret is a list. */
  append(key: string, item: string): Promise<void> {
    return this.plain.append(key, item);
  }
}
