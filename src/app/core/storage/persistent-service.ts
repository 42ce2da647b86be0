import { Injector, Service, inject } from '@angular/core';
import { BehaviorSubject, Observable, map } from 'rxjs';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { isBlank, isPlainObject, isPresent } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { SharedService } from '../state/shared-service';
import type { OfflineDatabase } from './offline-database';
import {
  FormRow,
  OfflineFormRecord,
  OfflineUserRecord,
  UserRow,
  readForm,
  readUser,
} from './offline-records';
import { getLocalItem, getStorageItem, isVirtualSession, setStorageItem } from './web-storage';

const mapKey = storageKeys.persistentData;
const partLength = 500_000;

interface ListedForms {
  userId?: number | string;
  forms: readonly OfflineFormRecord[];
}

/**
 * What the app keeps on the device: what the user last searched and filtered, list by list, and on
 * phones the forms and users for a day without a network.
 *
 * The phone's database opens at its first use, and everything asked of it waits until it is ready.
 * Where there is none, in browsers or after a failure, everything asked of it fails.
 */
@Service()
export class PersistentService {
  private readonly injector = inject(Injector);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);

  private readonly ready = new BehaviorSubject(false);
  private readonly listed = new BehaviorSubject<ListedForms>({ forms: [] });
  private opening?: Promise<OfflineDatabase>;
  private listings = 0;

  constructor() {
    this.shared.onSessionEnd(() => {
      this.listings++;
      this.listed.next({ forms: [] });
    });
  }

  setPersistentData(key: string, value: unknown): void {
    this.write({ ...this.current(), [key]: value });
  }

  getPersistentData<T = unknown>(key: string): T | null {
    const value = this.read()[key];
    return isBlank(value) ? null : (value as T);
  }

  removePersistentData(key: string): void {
    const { [key]: value, ...others } = this.current();
    // Another tab may have removed it already, and this one still holds its copy.
    if (value || this.read()[key]) this.write(others);
  }

  /** Opens the phone's database ahead of its first use. Never fails. */
  async init(): Promise<void> {
    if (this.platform.isNative) await this.database().catch(() => undefined);
  }

  /** True once the phone's database can be used. */
  dbState(): Observable<boolean> {
    return this.ready.asObservable();
  }

  /** The list that `getOfflineForms` gave last. The next user does not see the last one's patients. */
  fetchOfflineForms(): Observable<readonly OfflineFormRecord[]> {
    return this.listed.pipe(
      map(({ userId, forms }) => (userId === this.shared.userData()?.userId ? forms : [])),
    );
  }

  /** @param template the form with its patient's details, as JSON */
  async addOfflineForm(
    formId: string,
    siteId: string,
    template: string,
  ): Promise<OfflineFormRecord[]> {
    const { encrypt, run } = await this.database();
    await run(
      `INSERT INTO offline_forms (tenant_id, user_id, form_id, site_id, form_template_data)
       VALUES (?, ?, ?, ?, ?)`,
      ...this.owner(),
      formId,
      siteId,
      await encrypt(template),
    );
    return this.getOfflineForms([Number(siteId)]);
  }

  /** The user's forms, the last one changed first. No site, or as many as the user has, means all. */
  async getOfflineForms(siteIds: readonly number[]): Promise<OfflineFormRecord[]> {
    const listing = ++this.listings;
    const database = await this.database();
    const userId = this.shared.userData()?.userId;
    const isLimited =
      siteIds.length > 0 && siteIds.length !== (this.shared.userData()?.mySites ?? []).length;
    const sites = isLimited ? siteIds.map(String) : [];
    const ofSites = isLimited ? `AND site_id IN (${sites.map(() => '?').join(', ')})` : '';
    const rows = await database.query<FormRow>(
      `SELECT * FROM offline_forms WHERE tenant_id = ? AND user_id = ? ${ofSites}
       ORDER BY modified_on DESC, id DESC`,
      ...this.owner(),
      ...sites,
    );
    const forms = await Promise.all(rows.map((row) => readForm(row, database)));
    // Reading takes time, in which the user may have chosen other sites or signed out.
    if (listing === this.listings) this.listed.next({ userId, forms });
    return forms;
  }

  /** Whether any of this user's forms has answers that only the phone knows. */
  async hasUnsentForms(userId: string): Promise<boolean> {
    const { query } = await this.database();
    const unsent = await query(
      `SELECT id FROM offline_forms WHERE user_id = ? AND form_data IS NOT NULL AND data_synced = 0
       LIMIT 1`,
      userId,
    );
    return unsent.length > 0;
  }

  async getOfflineFormData(id: number): Promise<OfflineFormRecord | null> {
    const database = await this.database();
    const [row] = await database.query<FormRow>('SELECT * FROM offline_forms WHERE id = ?', id);
    return row ? readForm(row, database) : null;
  }

  /** @param answers as JSON */
  async updateOfflineFormData(id: number, answers: string, eSignatureLogs = ''): Promise<void> {
    const { encrypt, run } = await this.database();
    await run(
      `UPDATE offline_forms SET form_data = ?, e_signature_logs = ?, modified_on = CURRENT_TIMESTAMP
       WHERE id = ?`,
      await encrypt(answers),
      eSignatureLogs,
      id,
    );
  }

  async updateOfflineFormDataSync(
    id: number,
    synced: number,
    draftId: string,
    draftUniqueId?: string,
  ): Promise<void> {
    const { run } = await this.database();
    await run(
      `UPDATE offline_forms
       SET data_synced = ?, draft_id = ?, draft_unique_id = COALESCE(?, draft_unique_id)
       WHERE id = ?`,
      synced,
      draftId,
      isPresent(draftUniqueId) ? draftUniqueId : null,
      id,
    );
  }

  async updateOfflineFormStatus(id: number, status: string): Promise<void> {
    const { run } = await this.database();
    await run('UPDATE offline_forms SET status = ? WHERE id = ?', status, id);
  }

  async deleteOfflineForm(id: number): Promise<void> {
    const { run } = await this.database();
    await run('DELETE FROM offline_forms WHERE id = ?', id);
  }

  /** @param user the answer to the sign-in, as JSON */
  async addOfflineUser(tenantId: string, userName: string, user: string): Promise<void> {
    const { encrypt, run } = await this.database();
    await run(
      'INSERT INTO offline_user_data (tenant_id, username, user_data) VALUES (?, ?, ?)',
      tenantId,
      userName,
      await encrypt(user),
    );
  }

  async getOfflineUserData(userName: string): Promise<OfflineUserRecord | undefined> {
    const database = await this.database();
    const [row] = await database.query<UserRow>(
      'SELECT * FROM offline_user_data WHERE username = ? ORDER BY id LIMIT 1',
      userName,
    );
    return row && readUser(row, database);
  }

  async updateOfflineUserData(id: number, user: string): Promise<void> {
    const { encrypt, run } = await this.database();
    await run('UPDATE offline_user_data SET user_data = ? WHERE id = ?', await encrypt(user), id);
  }

  /** @param json one draft or unsent message */
  async addUnsent(userId: string, json: string): Promise<void> {
    const { encrypt, run } = await this.database();
    await run(
      'INSERT INTO unsent_words (user_id, words) VALUES (?, ?)',
      userId,
      await encrypt(json),
    );
  }

  /** Oldest first, without those that this phone can't read. */
  async getUnsent(userId: string): Promise<string[]> {
    const { decrypt, query } = await this.database();
    const rows = await query<{ id: number }>(
      'SELECT id FROM unsent_words WHERE user_id = ? ORDER BY id',
      userId,
    );
    const all: string[] = [];
    for (const { id } of rows) {
      // Android hands over no row of more than a few megabytes, and photos are longer.
      const parts: string[] = [];
      do {
        const [{ part }] = await query<{ part: string }>(
          'SELECT substr(words, ?, ?) AS part FROM unsent_words WHERE id = ?',
          parts.length * partLength + 1,
          partLength,
          id,
        );
        parts.push(part);
      } while (parts.at(-1));
      all.push((await decrypt(parts.join(''))) ?? '');
    }
    return all.filter(Boolean);
  }

  async deleteUnsent(userId: string): Promise<void> {
    const { run } = await this.database();
    await run('DELETE FROM unsent_words WHERE user_id = ?', userId);
  }

  private database(): Promise<OfflineDatabase> {
    this.opening ??= this.open().catch((error: unknown) => {
      this.opening = undefined;
      throw error;
    });
    return this.opening;
  }

  private async open(): Promise<OfflineDatabase> {
    if (!this.platform.isNative) throw new Error('Only phones have an offline database.');
    const { OfflineDatabaseSetup } = await import('./offline-database');
    const database = await this.injector.get(OfflineDatabaseSetup).open();
    this.ready.next(true);
    return database;
  }

  private owner(): [tenantId: string, userId: string] {
    const user = this.shared.userData();
    if (!user) throw new Error('Offline forms belong to a signed-in user.');
    return [String(user.tenantId), String(user.userId)];
  }

  private read(): Record<string, unknown> {
    return asMap(getStorageItem(mapKey));
  }

  /**
   * What a change starts from. Other tabs may have added entries that this one has not seen, so the
   * map of the device counts. A virtual session knows only its own.
   */
  private current(): Record<string, unknown> {
    return isVirtualSession() ? this.read() : asMap(getLocalItem(mapKey));
  }

  private write(map: Record<string, unknown>): void {
    setStorageItem({ key: mapKey, value: JSON.stringify(map) });
  }
}

/** A damaged entry gives an empty map. */
function asMap(text: string | null): Record<string, unknown> {
  const map = parseJsonDeep(text);
  return isPlainObject(map) ? map : {};
}
