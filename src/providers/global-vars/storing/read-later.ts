/** What lies in the store until somebody asks for it. */
export abstract class Unread {
  /** A value of the asker's own, which he may edit; undefined as long as it has not arrived. */
  abstract read(): unknown;
  /** What stands for it in the text of the record around it. */
  get reference(): unknown {
    return undefined;
  }
}

/** What a field that is read later gives: its value to everybody, and other things to those who store it. */
let asked: 'value' | 'reference' | 'unread' = 'value';

/**
 * Gives an object a field that is read when it is first asked for. In copies of the object it is an ordinary field. Here
 * it keeps its getter: a browser takes seconds to make ordinary fields of a thousand of them.
 */
export function readLater(owner: object, field: string, stored: Unread): void {
  let from: Unread | undefined = stored;
  let value: unknown;
  const set = (next: unknown): void => {
    from = undefined;
    value = next;
  };
  const get = (): unknown => {
    if (!from) return value;
    if (asked !== 'value') return asked === 'unread' ? from : from.reference;
    const read = from.read();
    if (read !== undefined) set(read);
    return read;
  };
  Object.defineProperty(owner, field, { get, set, enumerable: true, configurable: true });
}

/** The stored content behind a field, as long as nobody has read or replaced it: it cannot have changed. */
export function unread(owner: object, field: string): Unread | undefined {
  asked = 'unread';
  const found = (owner as Record<string, unknown>)[field];
  asked = 'value';
  return found instanceof Unread ? found : undefined;
}

/** A field's value only to be looked at: what nobody has read stays unread, and need not be compared by each store. */
export function lookAt<T extends object, Field extends keyof T & string>(owner: T, field: Field): T[Field] {
  const stored = unread(owner, field);
  return stored ? (stored.read() as T[Field]) : owner[field];
}

/** The text of an object, with references in place of what nobody has read. */
export function textOf(value: unknown): string | undefined {
  asked = 'reference';
  try {
    return JSON.stringify(value);
  } finally {
    asked = 'value';
  }
}
