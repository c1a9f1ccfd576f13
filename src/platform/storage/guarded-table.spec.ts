import { describe, expect, it } from 'vitest';
import { GuardedTable, type SecretTexts } from './guarded-table';
import { MemoryTable } from './memory-store';

function phone(plain = new Map<string, string>(), kept = new Map<string, string>()) {
  const keychain: SecretTexts = {
    getItem: async (key) => kept.get(key) ?? null,
    setItem: async (key, text) => void kept.set(key, text),
    removeItem: async (key) => void kept.delete(key),
  };
  return { plain, kept, table: new GuardedTable(new MemoryTable(plain), keychain, ['auth_tokens']) };
}

const TOKENS = '{"access_token":"secret"}';

describe('GuardedTable', () => {
  it('moves tokens that lie in the plain table out of it', async () => {
    const { plain, kept, table } = phone(new Map([['auth_tokens', TOKENS]]));
    expect(await table.read('auth_tokens')).toBe(TOKENS);
    expect(kept.get('auth_tokens')).toBe(TOKENS);
    expect([...plain.values()].join()).not.toContain('secret');
    expect(await table.read('auth_tokens')).toBe(TOKENS);
  });

  it('does not sign a new installation in with what the old one left in the keychain', async () => {
    const { table } = phone(new Map(), new Map([['auth_tokens', TOKENS]]));
    expect(await table.read('auth_tokens')).toBeNull();
  });

  it('forgets removed tokens in both places and leaves other values alone', async () => {
    const { plain, kept, table } = phone();
    await table.change(
      new Map([
        ['auth_tokens', TOKENS],
        ['username', '"ann"'],
      ]),
    );
    expect([...plain.values()].join()).not.toContain('secret');
    await table.change(new Map([['auth_tokens', null]]));
    expect(await table.read('auth_tokens')).toBeNull();
    expect(kept.size).toBe(0);
    expect([...plain]).toEqual([['username', '"ann"']]);
  });
});
