import { lend, Lender, textOf, unread } from './lending';
import { LongValue, StillArriving, type Parts } from './long-values';

/** Characters from which a field gets a place of its own, away from its record. */
const LONG = 8_000;

type Fields = Record<string, unknown>;

/** What was last stored of a record. */
export class Place extends Lender {
  /** Its long fields, once it has been looked at. */
  private readonly long = new Map<string, LongValue>();
  private isKnown = false;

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
    if (this.parts)
      for (const [field, content] of Object.entries(record)) {
        const value = this.long.get(field) ?? LongValue.referredTo(content, this.parts);
        if (!value) continue;
        this.long.set(field, value);
        lend(record, field, value);
      }
    this.isKnown = true;
    return record;
  }

  /** What is to be stored for the record as it is now; the stored text when nothing has changed. */
  textOf(record: Fields): string {
    const stored = this.stored();
    // Somebody may have put another record in the place of one that nobody had read.
    if (!this.isKnown) this.read();
    const text = textOf(this.withoutLongFields(record)) ?? '{}';
    if (text === stored || !this.parts) return text;
    this.takeOverLongFields(record, this.parts, text.length > LONG);
    return textOf(this.withoutLongFields(record)) ?? '{}';
  }

  /** Nobody needs the record any more. */
  drop(): void {
    if (!this.isKnown) this.read();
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
        value.drop();
        this.long.delete(field);
      }
      references.set(field, next?.reference);
    }
    const frame: Fields = {};
    for (const field of Object.keys(record)) {
      const lender = unread(record, field);
      frame[field] = references.has(field) ? references.get(field) : lender ? lender.reference : record[field];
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

  /** A long value that was lent to another record is read: each has parts of its own. */
  private ownValue(record: Fields, field: string): unknown {
    if (unread(record, field) && !this.parts?.complete) throw new StillArriving();
    return record[field];
  }
}
