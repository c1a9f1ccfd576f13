import { isRecord } from './records';

/** What stands at the end of a path such as "site.customer.first_name"; nothing where a record on the way is missing. */
export const readAt = (root: object, path: string): unknown =>
  path.split('.').reduce<unknown>((at, key) => (at as Record<string, unknown> | null | undefined)?.[key], root);

/** Writes a value to the end of such a path. Records on the way that are missing are made. */
export function writeAt(root: object, path: string, value: unknown): void {
  const keys = path.split('.');
  const last = keys.pop()!;
  let at = root as Record<string, unknown>;
  for (const key of keys) {
    const next = at[key];
    at = (isRecord(next) || Array.isArray(next) ? next : (at[key] = {})) as Record<string, unknown>;
  }
  at[last] = value;
}
