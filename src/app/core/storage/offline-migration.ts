/*
 * Copies the rows of two tables from an earlier database on the phone into the current one and
 * encrypts their sensitive columns anew on the way. `OfflineMigration.run` checks whether there is
 * anything to do, opens the earlier database with its key and hands each entry of `plans` to a
 * `TableMove`. That class goes row by row: it looks for the row here, inserts it if absent, and
 * only then deletes it from the earlier database. A row that fails is reported and left behind
 * while the others go on.
 */
import { Service, inject } from '@angular/core';
import { FormerStorage } from '../device/former-storage';
import { SqlDatabase, SqlValue } from '../device/phone-database';
import { PhonePreferences } from '../device/phone-preferences';
import { isBlank } from '../helpers/blank';
import type { OfflineDatabase } from './offline-database';
import { report } from './offline-report';
import { OfflineTable, offlineTables } from './offline-tables';
import { decryptText } from './passphrase-cipher';

type Row = Record<string, SqlValue>;

interface Plan {
  table: OfflineTable;
  label: string;
  encrypted: readonly string[];
  /** Rows that agree in these are one and the same; the one that is here already is the newer. */
  identity: readonly string[];
}

const plans: readonly Plan[] = [
  {
    table: 'offline_forms',
    label: 'offline forms',
    encrypted: ['form_template_data', 'form_data'],
    identity: ['id', 'user_id', 'form_id', 'created_on'],
  },
  {
    table: 'offline_user_data',
    label: 'user data',
    encrypted: ['user_data'],
    identity: ['username'],
  },
];

const doneKey = 'sqlite-migration-completed';

/** Brings over what the former generation of the app has stored on this phone, once. */
@Service()
export class OfflineMigration {
  private readonly former = inject(FormerStorage);
  private readonly preferences = inject(PhonePreferences);

  /** Whatever cannot be brought over stays where it is. */
  async run(database: OfflineDatabase): Promise<void> {
    if (!this.former.isPresent || (await this.preferences.get(doneKey))) return;
    try {
      await this.moveAll(database);
    } catch (error) {
      report('SQLite database migration failed - continuing with new database', error);
    }
    // Set after a failure too, so rows left behind are not tried again at the next start. If the
    // app stops before this line, the next run goes through the plans again.
    await this.preferences.set(doneKey, true);
  }

  private async moveAll(database: OfflineDatabase): Promise<void> {
    const former = await this.openFormer();
    if (!former) return;
    // A key that cannot be read does not end the move, because rows whose encrypted columns are
    // blank never need it.
    const passphrase = await this.former.read('offline-form-encryption-key').catch(() => '');
    for (const plan of plans) await new TableMove(former, database, passphrase, plan).run();
    await former.close().catch(() => undefined);
  }

  private async openFormer() {
    try {
      return await this.former.open(
        'vorabel.db',
        await this.former.read('database-encryption-key'),
      );
    } catch (error) {
      report('Old SQLite database not found or empty (normal for new users)', error);
      return undefined;
    }
  }
}

class TableMove {
  constructor(
    private readonly former: SqlDatabase,
    private readonly database: OfflineDatabase,
    private readonly passphrase: string,
    private readonly plan: Plan,
  ) {}

  async run(): Promise<void> {
    const { table, label } = this.plan;
    // A failing query, as for a missing table, counts as no rows, so the next plan still runs.
    const rows = await this.former.query<Row>(`SELECT * FROM ${table} ORDER BY id`).catch(() => []);
    let migrated = 0;
    for (const row of rows) {
      try {
        // Inserting comes before deleting, so a stop in between leaves the row in both databases
        // rather than in neither. A row found here already counts as migrated and is deleted below
        // as well.
        if (!(await this.has(row, this.plan.identity))) await this.insert(row);
        migrated++;
      } catch (error) {
        report(`Failed to migrate ${label} entry with id ${row['id']}`, error);
        continue;
      }
      await this.former.run(`DELETE FROM ${table} WHERE id = ?`, row['id']).catch((error) => {
        report(`Failed to clean up ${label} entry with id ${row['id']}`, error);
      });
    }
    // With 5 rows of which one cannot be decrypted, this gives 4 migrated and 1 failed. A failed
    // deletion does not count, since the row has come over.
    const failed = rows.length - migrated;
    report(`${label} migration completed: ${migrated} migrated, ${failed} failed`);
  }

  private async has(row: Row, columns: readonly string[]): Promise<boolean> {
    // `IS` also matches NULL with NULL, where `=` would never find a row with an empty column
    // again.
    const same = columns.map((column) => `${column} IS ?`).join(' AND ');
    const values = columns.map((column) => row[column] ?? null);
    const found = `SELECT id FROM ${this.plan.table} WHERE ${same}`;
    return (await this.database.query(found, ...values)).length > 0;
  }

  private async insert(row: Row): Promise<void> {
    const { encrypted, table } = this.plan;
    // If another row here has the id, the column is left out and SQLite assigns a free one: with
    // ids 1 to 3 taken, former row 3 becomes 4. Columns the former row lacks are left out too, so
    // that their defaults apply.
    const isIdTaken = await this.has(row, ['id']);
    const columns = Object.keys(offlineTables[table]).filter(
      (column) => column in row && !(column === 'id' && isIdTaken),
    );
    const values: SqlValue[] = [];
    for (const column of columns) {
      values.push(encrypted.includes(column) ? await this.reencrypt(row[column]) : row[column]);
    }
    const places = columns.map(() => '?').join(', ');
    await this.database.run(
      `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${places})`,
      ...values,
    );
  }

  /** Fails for a value that cannot be read, so that its row stays in the former database. */
  private async reencrypt(value: SqlValue): Promise<SqlValue> {
    // Null stays null, which `hasUnsentForms` relies on to tell forms without answers.
    if (isBlank(value)) return value;
    // `database.decrypt` would not do here: it uses the new passphrase and turns a failure into
    // null.
    return this.database.encrypt(await decryptText(String(value), this.passphrase));
  }
}
