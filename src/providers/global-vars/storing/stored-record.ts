import { readLater, Unread, textOf, unread } from './read-later';
import { LongValue, StillArriving, type Parts } from './long-values';

/** Characters from which a field is stored apart from its record. */
const LONG = 8_000;

type Fields = Record<string, unknown>;

/** What was last stored of a record. */
export class StoredRecord extends Unread {
  /** Known once the record has been looked at. */
  private longFields?: Map<string, LongValue>;

  constructor(
    /** Gives the stored text, which may still be packed. */
    private readonly stored: () => string,
    /** None for records whose fields all stay with them. */
    private readonly parts?: Parts,
  ) {
    super();
  }

  /** The record, whose long fields are read when somebody asks for them. */
  read(): object {
    const record = JSON.parse(this.stored()) as Fields;
    const long = (this.longFields ??= new Map<string, LongValue>());
    if (this.parts)
      for (const [field, content] of Object.entries(record)) {
        const value = long.get(field) ?? LongValue.referredTo(content, this.parts);
        if (!value) continue;
        long.set(field, value);
        readLater(record, field, value);
      }
    return record;
  }

  private get long(): Map<string, LongValue> {
    // Somebody may have put another record in the place of one that nobody had read.
    if (!this.longFields) this.read();
    return this.longFields!;
  }

  /** What is to be stored for the record as it is now; the stored text when nothing has changed. */
  textOf(record: Fields): string {
    const stored = this.stored();
    const text = textOf(this.withoutLongFields(record)) ?? '{}';
    if (text === stored || !this.parts) return text;
    this.takeOverLongFields(record, this.parts, text.length > LONG);
    return textOf(this.withoutLongFields(record)) ?? '{}';
  }

  /** Gives the record as it is stored now, also when another content has been stored since. */
  keep(): () => object {
    const text = this.stored();
    const long = new Map(this.long);
    return () => {
      const record = JSON.parse(text) as Fields;
      for (const [field, value] of long) record[field] = value.content;
      return record;
    };
  }

  /** Drops the long fields of a record that nobody needs any more. */
  drop(): void {
    for (const value of this.long.values()) value.drop();
  }

  /** The record itself as long as nobody has read one of its long fields. */
  private withoutLongFields(record: Fields): Fields {
    const read = [...this.long].filter(([field, value]) => unread(record, field) !== value);
    if (!read.length) return record;
    const references = new Map<string, unknown>();
    for (const [field, value] of read) {
      const now = this.ownValue(record, field);
      const next = now === undefined ? undefined : value.replacedBy(now);
      if (next) this.long.set(field, next);
      else {
        // Read once more before it is dropped: `keep` may have been asked for the record as it was.
        void value.content;
        value.drop();
        this.long.delete(field);
      }
      references.set(field, next?.reference);
    }
    const frame: Fields = {};
    for (const field of Object.keys(record)) {
      const stored = unread(record, field);
      frame[field] = references.has(field) ? references.get(field) : stored ? stored.reference : record[field];
    }
    return frame;
  }

  private takeOverLongFields(record: Fields, parts: Parts, long: boolean): void {
    for (const field of Object.keys(record)) {
      if (this.long.has(field)) continue;
      const value = this.ownValue(record, field);
      if (long && (JSON.stringify(value)?.length ?? 0) > LONG) this.long.set(field, LongValue.of(value, parts));
    }
  }

  /** A long value that another record has given is read: each has parts of its own. */
  private ownValue(record: Fields, field: string): unknown {
    if (unread(record, field) && !this.parts?.complete) throw new StillArriving();
    return record[field];
  }
}
