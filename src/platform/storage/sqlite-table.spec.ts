import { createRequire } from 'node:module';
import { expect, it, vi } from 'vitest';
import { SqliteTable } from './sqlite-table';

/** SQLite itself, which the plugin brings along for its own use in browsers. */
interface Database {
  run(statement: string, values?: unknown[]): void;
  exec(statement: string, values?: unknown[]): { columns: string[]; values: unknown[][] }[];
}
const startSqlite = createRequire(import.meta.url)('sql.js') as () => Promise<{ Database: new () => Database }>;

const phone = vi.hoisted(() => ({ connection: {} }));
vi.mock('@capacitor-community/sqlite', () => ({
  CapacitorSQLite: {},
  SQLiteConnection: class {
    checkConnectionsConsistency = async () => ({ result: false });
    isConnection = async () => ({ result: false });
    createConnection = async () => phone.connection;
  },
}));

/** A table as on a phone, whose disk is full after so many statements of a transaction. */
async function openTable() {
  const { Database } = await startSqlite();
  const database = new Database();
  const disk = { room: Infinity };
  phone.connection = {
    open: async () => undefined,
    execute: async (statement: string) => database.run(statement),
    query: async (statement: string, values: unknown[]) => {
      const [found] = database.exec(statement, values);
      const rows = found?.values.map((row) => Object.fromEntries(row.map((cell, i) => [found.columns[i], cell])));
      return { values: rows ?? [] };
    },
    executeSet: async (set: { statement: string; values: unknown[] }[]) => {
      database.run('BEGIN');
      try {
        set.forEach(({ statement, values }, done) => {
          if (done >= disk.room) throw new Error('Disk full');
          database.run(statement, values);
        });
        database.run('COMMIT');
      } catch (error) {
        database.run('ROLLBACK');
        throw error;
      }
    },
  };
  const table = new SqliteTable();
  await table.open();
  const longestRow = () =>
    database.exec('SELECT max(length(CAST(content AS BLOB))) FROM stored_values')[0].values[0][0];
  return { table, disk, longestRow };
}

const photo = (character: string) => JSON.stringify(character.repeat(900_000));

it('gives back lists of many megabytes, none of whose rows is too long for Android', async () => {
  const { table, longestRow } = await openTable();
  await table.write('tests', `[${photo('é')}]`);
  for (const character of ['🏠', ']', 'x']) await table.append('tests', photo(character));
  expect(await table.read('tests')).toBe(`[${['é', '🏠', ']', 'x'].map(photo).join(',')}]`);
  expect(longestRow()).toBeLessThan(1_000_000);
});

it('keeps the earlier value when the disk is full, whichever statement fails', async () => {
  const { table, disk } = await openTable();
  const before = `[${photo('a')}]`;
  await table.write('tests', before);
  for (disk.room = 0; disk.room < 4; disk.room++) {
    await expect(table.write('tests', `[${photo('b')}]`)).rejects.toThrow('Disk full');
    await expect(table.append('tests', photo('c'))).rejects.toThrow('Disk full');
    expect(await table.read('tests')).toBe(before);
  }
});
