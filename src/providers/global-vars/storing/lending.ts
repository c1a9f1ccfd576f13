/** What lies in the store until somebody asks for it. */
export abstract class Lender {
  /** A value of the asker's own, which he may edit; undefined as long as it has not arrived. */
  abstract read(): unknown;
  /** What stands for it in the text of the record around it. */
  get reference(): unknown {
    return undefined;
  }
}

/** What a lent field gives: its value to everybody, and other things to those who store it. */
let asked: 'value' | 'reference' | 'lender' = 'value';

/**
 * Gives an object a field that is read when it is first asked for. From then on, as in every copy of the object, it is
 * an ordinary field.
 */
export function lend(owner: object, field: string, lender: Lender): void {
  const settle = (value: unknown): void => {
    Object.defineProperty(owner, field, { value, writable: true, enumerable: true, configurable: true });
  };
  const get = (): unknown => {
    if (asked !== 'value') return asked === 'lender' ? lender : lender.reference;
    const value = lender.read();
    if (value !== undefined) settle(value);
    return value;
  };
  Object.defineProperty(owner, field, { get, set: settle, enumerable: true, configurable: true });
}

/** Whose field this is, as long as nobody has read or replaced it: it cannot have changed. */
export function unread(owner: object, field: string): Lender | undefined {
  asked = 'lender';
  const found = (owner as Record<string, unknown>)[field];
  asked = 'value';
  return found instanceof Lender ? found : undefined;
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
