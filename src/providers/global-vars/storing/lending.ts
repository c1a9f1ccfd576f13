/** What lies in the store until somebody asks for it. */
export interface Lender {
  /** A value of the asker's own, which he may edit; undefined as long as it has not arrived. */
  read(): unknown;
  /** What stands for it in the text of the record around it. */
  readonly reference?: unknown;
}

const lenders = new WeakMap<() => unknown, Lender>();
let writing = false;

/**
 * Gives an object a field that is read when it is first asked for. From then on, as in every copy of the object, it is
 * an ordinary field.
 */
export function lend(owner: object, field: string, lender: Lender): void {
  const settle = (value: unknown): void => {
    Object.defineProperty(owner, field, { value, writable: true, enumerable: true, configurable: true });
  };
  const get = (): unknown => {
    if (writing) return lender.reference;
    const value = lender.read();
    if (value !== undefined) settle(value);
    return value;
  };
  lenders.set(get, lender);
  Object.defineProperty(owner, field, { get, set: settle, enumerable: true, configurable: true });
}

/** Whose field this is, as long as nobody has read or replaced it: it cannot have changed. */
export function unread(owner: object, field: string): Lender | undefined {
  const get = Object.getOwnPropertyDescriptor(owner, field)?.get;
  return get && lenders.get(get);
}

/** The text of an object, with references in place of what nobody has read. */
export function textOf(value: unknown): string | undefined {
  writing = true;
  try {
    return JSON.stringify(value);
  } finally {
    writing = false;
  }
}
