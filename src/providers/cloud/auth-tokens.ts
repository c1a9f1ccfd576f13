import type { KeyValueStore } from '../../platform/key-value-store';

/** The stored reply of a sign-in: on a device parsed, in a browser as the text that came. */
export type AuthTokens = { access_token: string } | { _body: string };

/** The bearer token in a token reply; null when the reply is anything else, such as a Wi-Fi log-in page. */
export function accessToken(reply: unknown): string | null {
  const { access_token: token } = (reply ?? {}) as { access_token?: unknown };
  return typeof token === 'string' && token !== '' ? token : null;
}

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The token that calls to the cloud carry; null while nobody is signed in. */
export async function storedToken(store: KeyValueStore): Promise<string | null> {
  const tokens = await store.get<AuthTokens>('auth_tokens');
  if (tokens === null || typeof tokens !== 'object') return null;
  return accessToken('_body' in tokens ? parseJson(tokens._body) : tokens);
}
