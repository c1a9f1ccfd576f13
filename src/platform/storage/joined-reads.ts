type Found = ReadonlyMap<string, unknown>;

/** Reads whatever is asked for in one moment with a single call: at the start that is dozens of values. */
export class JoinedReads {
  private next?: { keys: Set<string>; found: Promise<Found> };

  constructor(private readonly readAll: (keys: string[]) => Promise<Found>) {}

  async read(key: string): Promise<unknown> {
    this.next ??= this.begin();
    this.next.keys.add(key);
    const { found, keys } = this.next;
    try {
      return (await found).get(key);
    } catch (error) {
      if (keys.size === 1) throw error;
      // One value that cannot be read must not take the others with it.
      return (await this.readAll([key])).get(key);
    }
  }

  private begin(): NonNullable<JoinedReads['next']> {
    const keys = new Set<string>();
    const found = Promise.resolve().then(() => {
      this.next = undefined;
      return this.readAll([...keys]);
    });
    return { keys, found };
  }
}
