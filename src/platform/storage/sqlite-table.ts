import { CapacitorSQLite, SQLiteConnection, type SQLiteDBConnection } from '@capacitor-community/sqlite';
import { splitText } from './split-text';
import type { TextTable } from './text-table';

const DATABASE = 'zelvora';

export const STATEMENTS = {
  create:
    'CREATE TABLE IF NOT EXISTS stored_values (name TEXT NOT NULL, part INTEGER NOT NULL, content TEXT NOT NULL, PRIMARY KEY (name, part));',
  read: 'SELECT content FROM stored_values WHERE name = ? ORDER BY part',
  remove: 'DELETE FROM stored_values WHERE name = ?',
  add: 'INSERT INTO stored_values (name, part, content) VALUES (?, ?, ?)',
} as const;

/** One table in the phone's own database, which the system never clears, unlike a web view's. */
export class SqliteTable implements TextTable {
  private database!: SQLiteDBConnection;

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
    const rows = ((await this.database.query(STATEMENTS.read, [key])).values ?? []) as { content: string }[];
    return rows.length ? rows.map((row) => row.content).join('') : null;
  }

  /** All rows change in one transaction. */
  async write(key: string, text: string): Promise<void> {
    await this.database.executeSet([
      { statement: STATEMENTS.remove, values: [key] },
      ...splitText(text).map((content, part) => ({ statement: STATEMENTS.add, values: [key, part, content] })),
    ]);
  }

  async remove(key: string): Promise<void> {
    await this.database.executeSet([{ statement: STATEMENTS.remove, values: [key] }]);
  }
}
