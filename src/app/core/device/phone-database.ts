import { Service } from '@angular/core';

export type SqlValue = string | number | null;

/** An open database on the phone. Values are always bound, never written into the statement. */
export interface SqlDatabase {
  run(statement: string, ...values: SqlValue[]): Promise<void>;
  /** The rows, as records by column name. */
  query<Row>(statement: string, ...values: SqlValue[]): Promise<Row[]>;
}

/** The phone's SQLite. Browsers have none, so nothing is loaded there. */
@Service()
export class PhoneDatabase {
  /** Makes the connection by which a database can be opened; the phone allows one for each name. */
  async connect(database: string): Promise<void> {
    const { CapacitorSQLite } = await import('@capacitor-community/sqlite');
    await CapacitorSQLite.createConnection({
      database,
      version: 1,
      encrypted: false,
      mode: 'no-encryption',
      readonly: false,
    });
  }

  /** Connections outlive the page that made them. Fails when there is none of this name. */
  async takeOver(database: string): Promise<void> {
    const { CapacitorSQLite } = await import('@capacitor-community/sqlite');
    await CapacitorSQLite.isDBOpen({ database, readonly: false });
  }

  /** `schema` are the statements that make what is missing. */
  async open(database: string, schema: readonly string[]): Promise<SqlDatabase> {
    const { CapacitorSQLite, SQLiteDBConnection } = await import('@capacitor-community/sqlite');
    const connection = new SQLiteDBConnection(database, false, CapacitorSQLite);
    await connection.open();
    for (const statement of schema) await connection.execute(statement, false);
    return {
      run: async (statement, ...values) => void (await connection.run(statement, values, false)),
      query: async (statement, ...values) =>
        (await connection.query(statement, values)).values ?? [],
    };
  }
}
