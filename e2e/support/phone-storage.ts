/*
 * Gives the phone a database and a keychain, both held in the test's memory. A database has to be
 * created before other calls may name it, since they look it up through `opened`, which throws
 * otherwise. Keychain entries are split by whether they were stored with access control, and each
 * read method finds just its own kind.
 */
import initSqlJs, { type Database, type SqlValue } from 'sql.js';
import type { PhonePlatform } from './phone-bridge';
import type { PhoneMethod } from './phone-plugins';

interface Statement {
  database: string;
  statement: string;
  values: SqlValue[];
}

/** SQLite itself, so that the app's statements are run and not only looked at. */
export function phoneDatabase(platform: PhonePlatform): Record<string, PhoneMethod> {
  const disk = new Map<string, Database>();
  const opened = (name: string) => {
    const database = disk.get(name);
    if (!database) throw new Error(`No available connection for database ${name}`);
    return database;
  };
  return {
    createConnection: async ({ database }: { database: string }) => {
      // No method here removes a connection, so a name stays taken, with its data, for as long as
      // the phone lives.
      if (disk.has(database)) throw new Error(`Connection ${database} already exists`);
      const { Database } = await initSqlJs();
      disk.set(database, new Database());
    },
    // For an unknown name this throws and does not answer false.
    isDBOpen: ({ database }: { database: string }) => ({ result: !!opened(database) }),
    open: ({ database }: { database: string }) => void opened(database),
    execute: ({ database, statements }: { database: string; statements: string }) => {
      opened(database).run(statements);
      return { changes: { changes: 0 } };
    },
    run: ({ database, statement, values }: Statement) => {
      opened(database).run(statement, values);
      return { changes: { changes: opened(database).getRowsModified() } };
    },
    query: ({ database, statement, values }: Statement) => {
      const prepared = opened(database).prepare(statement, values);
      // On iOS a first row with the column names comes before the data: two hits give three rows,
      // and no hit still gives one.
      const rows: unknown[] =
        platform === 'ios' ? [{ ios_columns: prepared.getColumnNames() }] : [];
      while (prepared.step()) rows.push(prepared.getAsObject());
      prepared.free();
      return { values: rows };
    },
  };
}

/** The owner's finger is on the sensor whenever the phone asks for it. */
export function phoneKeychain(): Record<string, PhoneMethod> {
  const entries = new Map<string, { value: string; accessControl?: number }>();
  const read = (key: string, isProtected: boolean) => {
    const entry = entries.get(key);
    // A missing or zero `accessControl` counts as unprotected. Asking with the wrong method gives
    // the same error as a key that doesn't exist.
    if (!entry || !!entry.accessControl !== isProtected) throw new Error('No data found');
    return { value: entry.value };
  };
  return {
    isAvailable: () => ({ isAvailable: true, strongBiometryIsAvailable: true }),
    isDataSaved: ({ key }: { key: string }) => ({ isSaved: entries.has(key) }),
    // `entry` takes along whatever else the app sent, so `accessControl` is kept although the type
    // here doesn't name it; `read` depends on that.
    setData: ({ key, ...entry }: { key: string; value: string }) => void entries.set(key, entry),
    getData: ({ key }: { key: string }) => read(key, false),
    getSecureData: ({ key }: { key: string }) => read(key, true),
  };
}
