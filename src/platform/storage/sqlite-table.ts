/*
 * Keeps each text as numbered rows in SQLite. Reading fetches the rows sorted by name and part and
 * joins them again; a change removes a key's rows and adds the new ones in one set of statements.
 * Appending to a list alters its last row and adds rows behind it, and falls back to a full
 * rewrite when the stored text doesn't end in a bracket. Nothing works before open has set the
 * connection and created the table.
 */
import { CapacitorSQLite, SQLiteConnection, type SQLiteDBConnection } from '@capacitor-community/sqlite';
import { JoinedReads } from './joined-reads';
import { withItem } from './list-text';
import { splitText } from './split-text';
import type { TextTable } from './text-table';

const DATABASE = 'zelvora';

/**
 * In `list` the inner query applies the limit to names, so a text of many rows comes back whole
 * and counts once.
 */
const STATEMENTS = {
  create:
    'CREATE TABLE IF NOT EXISTS stored_values (name TEXT NOT NULL, part INTEGER NOT NULL, content TEXT NOT NULL, PRIMARY KEY (name, part));',
  list: `SELECT name, content FROM stored_values WHERE name IN (
    SELECT DISTINCT name FROM stored_values WHERE name >= ? AND name < ? AND name > ? ORDER BY name LIMIT ?
  ) ORDER BY name, part`,
  readEnd: 'SELECT part, substr(content, -2) AS ending FROM stored_values WHERE name = ? ORDER BY part DESC LIMIT 1',
  replaceBracket:
    'UPDATE stored_values SET content = substr(content, 1, length(content) - 1) || ? WHERE name = ? AND part = ?',
  remove: 'DELETE FROM stored_values WHERE name = ?',
  add: 'INSERT INTO stored_values (name, part, content) VALUES (?, ?, ?)',
} as const;

const readAll = (count: number): string =>
  `SELECT name, content FROM stored_values WHERE name IN (${Array(count).fill('?').join()}) ORDER BY name, part`;

/** Sorts behind every text that begins so. */
const behind = (beginning: string): string => `${beginning}\u{10ffff}`;

interface Row {
  name: string;
  content: string;
}

/** How the last row of a list ends. */
interface ListEnd {
  part: number;
  ending: string;
}

/** One table in the phone's own database, which the system never clears, unlike a web view's. */
export class SqliteTable implements TextTable {
  private database!: SQLiteDBConnection;
  private readonly reads = new JoinedReads((keys) => this.texts(readAll(keys.length), keys));

  async open(): Promise<void> {
    const sqlite = new SQLiteConnection(CapacitorSQLite);
    // After a reload of the web content the native side may still hold the connection.
    const consistent = (await sqlite.checkConnectionsConsistency()).result;
    const known = (await sqlite.isConnection(DATABASE, false)).result;
    this.database =
      consistent && known
        ? await sqlite.retrieveConnection(DATABASE, false)
        : await sqlite.createConnection(DATABASE, false, 'no-encryption', 1, false);
    await this.database.open();
    await this.database.execute(STATEMENTS.create);
  }

  async read(key: string): Promise<string | null> {
    return ((await this.reads.read(key)) ?? null) as string | null;
  }

  async list(beginning: string, after: string, count: number): Promise<[string, string][]> {
    const values = [beginning, behind(beginning), after, count];
    return [...(await this.texts(STATEMENTS.list, values))];
  }

  private async texts(statement: string, values: unknown[]): Promise<Map<string, string>> {
    const rows = ((await this.database.query(statement, values)).values ?? []) as Row[];
    const texts = new Map<string, string>();
    // Joins rows as they arrive, so each statement passed in must sort by part; the map keeps the
    // order of names.
    for (const { name, content } of rows) texts.set(name, (texts.get(name) ?? '') + content);
    return texts;
  }

  /** All rows change in one transaction. */
  async change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    // The old rows go first, because the new ones count their parts from 0 again and may be fewer.
    // A null only removes, whereas an empty text still leaves one row.
    const statements = [...texts].flatMap(([key, text]) => [
      { statement: STATEMENTS.remove, values: [key] },
      ...(text === null ? [] : splitText(text)).map((content, part) => ({
        statement: STATEMENTS.add,
        values: [key, part, content],
      })),
    ]);
    if (statements.length) await this.database.executeSet(statements);
  }

  /** The item gets rows of its own; of the list before it only the last bracket changes. */
  async append(key: string, item: string): Promise<void> {
    // Appends to one key must come in turn: two that overlap would read the same last part and add
    // rows under the same numbers.
    const [end] = ((await this.database.query(STATEMENTS.readEnd, [key])).values ?? []) as ListEnd[];
    // Without rows, or when the text doesn't end as a list, everything is written anew.
    if (!end?.ending.endsWith(']')) return this.change(new Map([[key, withItem(await this.read(key), item)]]));
    const { part, ending } = end;
    // With `[1]` in part 0 and the item `2`, part 0 becomes `[1,` and part 1 holds `2]`; an empty
    // list gets no comma. One set holds both steps, so a failed insert doesn't cost the list its
    // bracket.
    await this.database.executeSet([
      { statement: STATEMENTS.replaceBracket, values: [ending === '[]' ? '' : ',', key, part] },
      ...splitText(`${item}]`).map((content, index) => ({
        statement: STATEMENTS.add,
        values: [key, part + 1 + index, content],
      })),
    ]);
  }
}
