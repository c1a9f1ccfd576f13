/*
 * Runs SqliteTable on a real SQLite in memory, with the phone's plugin replaced by a small
 * connection. openTable makes a fresh database, puts its connection where the mock looks it up,
 * and only then opens the table. Changes pass through executeSet, where a test can lower the
 * disk's room to make a transaction fail halfway.
 */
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
    /**
     * Both answers are false, so open creates a connection; retrieveConnection isn't mocked.
     */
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
      // exec gives no result set when nothing matches, so `found` can be undefined.
      const [found] = database.exec(statement, values);
      const rows = found?.values.map((row) => Object.fromEntries(row.map((cell, i) => [found.columns[i], cell])));
      return { values: rows ?? [] };
    },
    executeSet: async (set: { statement: string; values: unknown[] }[]) => {
      database.run('BEGIN');
      try {
        set.forEach(({ statement, values }, done) => {
          // A room of 2 lets two statements run and fails the third; the rollback then undoes
          // both.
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
  // The cast makes length count bytes; of a text it would count characters.
  const longestRow = () =>
    database.exec('SELECT max(length(CAST(content AS BLOB))) FROM stored_values')[0].values[0][0];
  const write = (text: string) => table.change(new Map([['tests', text]]));
  return { table, write, disk, longestRow };
}

const photo = (character: string) => JSON.stringify(character.repeat(900_000));

it('gives back lists of many megabytes, none of whose rows is too long for Android', async () => {
  const { table, write, longestRow } = await openTable();
  await write(`[${photo('é')}]`);
  for (const character of ['🏠', ']', 'x']) await table.append('tests', photo(character));
  expect(await table.read('tests')).toBe(`[${['é', '🏠', ']', 'x'].map(photo).join(',')}]`);
  await write('[]');
  // `[]` becomes `[` and `1]`, then `1]` becomes `1,`. The last append meets the row `[]]`, whose
  // ending `]]` must not pass for an empty list.
  for (const item of ['1', '[]', '2']) await table.append('tests', item);
  expect(await table.read('tests')).toBe('[1,[],2]');
  expect(longestRow()).toBeLessThan(1_000_000);
});

it('keeps the earlier value when the disk is full, whichever statement fails', async () => {
  const { table, write, disk } = await openTable();
  const before = `[${photo('a')}]`;
  await write(before);
  // Both changes take five statements, one for the rows already there and four to add some 900,000
  // characters, so each room tried here is too small.
  for (disk.room = 0; disk.room < 4; disk.room++) {
    await expect(write(`[${photo('b')}]`)).rejects.toThrow('Disk full');
    await expect(table.append('tests', photo('c'))).rejects.toThrow('Disk full');
    expect(await table.read('tests')).toBe(before);
  }
});

it('lists what lies under one beginning in portions, and changes several keys at once or not at all', async () => {
  const { table, disk } = await openTable();
  const names = ['records/a', 'records/b', 'records/é'];
  // Each text fills four rows, so a portion of 2 has to count names, not rows. `record` and
  // `records0` sort just outside the beginning.
  await table.change(new Map([...names, 'record', 'records0'].map((name) => [name, photo(name.slice(-1))])));
  const first = await table.list('records/', '', 2);
  expect(first.map(([name]) => name)).toEqual(names.slice(0, 2));
  expect(first[1][1]).toBe(photo('b'));
  expect((await table.list('records/', 'records/b', 2)).map(([name]) => name)).toEqual(names.slice(2));

  // Room for removing `records/a` and `records/b`, but not for adding the new text of the second.
  disk.room = 2;
  const change = new Map(names.map((name) => [name, name === 'records/a' ? null : 'new']));
  await expect(table.change(change)).rejects.toThrow('Disk full');
  expect(await table.list('records/', '', 2)).toEqual(first);
});
