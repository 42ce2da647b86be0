/*
 * Wraps two callback plugins found on the window, `sqlitePlugin` and `NativeStorage`, in promises.
 * Check `isPresent` before calling `read` or `open`: their optional calls skip a plugin that is
 * not there, and the promise would then stay pending. A database from `open` belongs to the
 * caller, who has to close it.
 */
import { DOCUMENT, Service, inject } from '@angular/core';
import { SqlDatabase, SqlValue } from './phone-database';

interface Rows {
  rows: { length: number; item(index: number): unknown };
}

interface FormerDatabase {
  executeSql(
    statement: string,
    values: SqlValue[],
    done: (result: Rows) => void,
    failed: (error: unknown) => void,
  ): void;
  close(done: () => void, failed: (error: unknown) => void): void;
}

/** Put there by the phone bridge in builds that carry the former app's plugins. */
type BridgedWindow = Window & {
  sqlitePlugin?: {
    openDatabase(
      options: { name: string; location: string; key: string },
      done: (database: FormerDatabase) => void,
      failed: (error: unknown) => void,
    ): void;
  };
  NativeStorage?: {
    getItem(name: string, done: (value: unknown) => void, failed: (error: unknown) => void): void;
  };
};

/** Where the former generation of the phone app kept its data. */
@Service()
export class FormerStorage {
  private readonly window = inject(DOCUMENT).defaultView as BridgedWindow;

  get isPresent(): boolean {
    return !!this.window.sqlitePlugin && !!this.window.NativeStorage;
  }

  /** Fails when there is no such value. */
  read(name: string): Promise<string> {
    // The value is turned into text whatever its type, so a stored number 5 arrives as "5".
    return new Promise((resolve, reject) =>
      this.window.NativeStorage?.getItem(name, (value) => resolve(String(value)), reject),
    );
  }

  async open(name: string, key: string): Promise<SqlDatabase & { close(): Promise<void> }> {
    const database = await new Promise<FormerDatabase>((resolve, reject) =>
      this.window.sqlitePlugin?.openDatabase({ name, location: 'default', key }, resolve, reject),
    );
    // Both `run` and `query` go through here, so a failed statement rejects in either.
    const execute = (statement: string, values: SqlValue[]) =>
      new Promise<Rows>((resolve, reject) =>
        database.executeSql(statement, values, resolve, reject),
      );
    return {
      // `void` drops the rows, so the promise resolves to nothing.
      run: async (statement, ...values) => void (await execute(statement, values)),
      query: async <Row>(statement: string, ...values: SqlValue[]) => {
        const { rows } = await execute(statement, values);
        // The plugin hands out rows one at a time through `item`, so a length of 2 reads items 0
        // and 1, and a length of 0 gives an empty array.
        return Array.from({ length: rows.length }, (_, index) => rows.item(index) as Row);
      },
      close: () => new Promise((resolve, reject) => database.close(resolve, reject)),
    };
  }
}
