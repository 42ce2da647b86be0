import { Service, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { Keychain } from '../device/keychain';
import { PhoneDatabase, SqlDatabase } from '../device/phone-database';
import { isBlank } from '../helpers/blank';
import { OfflineMigration } from './offline-migration';
import { report } from './offline-report';
import { offlineSchema } from './offline-tables';
import { decryptText, encryptText } from './passphrase-cipher';

/** Patients' and users' data is encrypted value by value, before it reaches the database. */
export interface OfflineDatabase extends SqlDatabase {
  encrypt(text: string): Promise<string>;
  /** Null for a blank value, and for one that this phone cannot read. */
  decrypt(stored: string | null): Promise<string | null>;
}

const name = 'vorabel-mobile';
const secretName = 'secKey_5b0d7c1e94f24a6e8d3f60a1c7e92b48';

/** Sets up the database for use without a network, at its first use. */
@Service()
export class OfflineDatabaseSetup {
  private readonly keychain = inject(Keychain);
  private readonly migration = inject(OfflineMigration);
  private readonly phone = inject(PhoneDatabase);
  private readonly platform = inject(Platform);

  /** Fails, and has told why on the console, when the phone cannot give a usable database. */
  async open(): Promise<OfflineDatabase> {
    try {
      await this.platform.ready();
      const passphrase = await this.passphrase();
      await this.connect();
      const sql = await this.openWithTables();
      const database: OfflineDatabase = {
        ...sql,
        encrypt: (text) => encryptText(text, passphrase),
        decrypt: async (stored) =>
          isBlank(stored) ? null : decryptText(stored, passphrase).catch(() => null),
      };
      await this.migration.run(database).catch((error: unknown) => {
        report('SQLite migration failed - continuing with app initialization', error);
      });
      return database;
    } catch (error) {
      report('Initialization failed', error);
      throw error;
    }
  }

  /** Made once an installation. Without it nobody can read the values, this app included. */
  private async passphrase(): Promise<string> {
    const kept = await this.keychain.readSecret(secretName);
    if (kept) return kept;
    const secret = crypto.randomUUID();
    await this.keychain.keepSecret(secretName, secret);
    return secret;
  }

  private async connect(): Promise<void> {
    try {
      await this.phone.connect(name);
    } catch (original) {
      // A page that was reloaded has left its connection behind.
      await this.phone.takeOver(name).catch((error: unknown) => {
        report('Failed to retrieve connection', error);
        report('Original create error', original);
        throw error;
      });
    }
  }

  private async openWithTables(): Promise<SqlDatabase> {
    try {
      return await this.phone.open(name, offlineSchema);
    } catch (error) {
      report('Failed to create tables', error);
      throw error;
    }
  }
}
