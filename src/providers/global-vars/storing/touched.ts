import type { RecordMap } from '../records';

/** Which records of a map somebody has read, replaced or deleted since they were stored. */
export class Touched {
  private readonly keys = new Set<string>();
  /** Those among them that were added at the end of the map. */
  private readonly appended = new Set<string>();
  /** The map that notes by itself what is touched. */
  private watched?: RecordMap<object>;

  isWatched(map: RecordMap<object>): boolean {
    return map === this.watched;
  }

  /** Gives a map that takes the place of the given one. */
  watch<Records extends RecordMap<object>>(map: Records): Records {
    const watched = new Proxy(map, {
      set: (records, key, record) => {
        this.note(String(key), !Object.hasOwn(records, key));
        return Reflect.set(records, key, record);
      },
      defineProperty: (records, key, content) => {
        this.note(String(key), !Object.hasOwn(records, key));
        return Reflect.defineProperty(records, key, content);
      },
      deleteProperty: (records, key) => {
        this.note(String(key));
        return Reflect.deleteProperty(records, key);
      },
    });
    this.watched = watched;
    return watched;
  }

  note(key: string, isNew = false): void {
    this.keys.add(key);
    if (!isNew) return;
    // In the order in which they stand in the map.
    this.appended.delete(key);
    this.appended.add(key);
  }

  isNew(key: string): boolean {
    return this.appended.has(key);
  }

  /** First the keys that keep their old places, then the new ones. */
  all(): string[] {
    return [...[...this.keys].filter((key) => !this.appended.has(key)), ...this.appended];
  }

  /**
   * Notes that a new record's place is stored. The record still counts as touched: whoever has read it may go on
   * changing it.
   */
  settle(key: string): void {
    this.appended.delete(key);
  }

  forget(key: string): void {
    this.keys.delete(key);
    this.appended.delete(key);
  }
}
