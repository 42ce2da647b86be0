/*
 * Runs the offline storage services against a real SQLite engine in memory, with fakes in place of
 * the phone's plugins. The variables `disk`, `secrets`, `preferences` and `former` stand for what
 * a phone keeps, and `beforeEach` renews them. `startApp` builds the services anew on top of them,
 * so calling it twice in a test shows what survives a restart. A test that needs data of the
 * former app must set `former` before it calls `startApp`, because its presence is read at that
 * moment.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import initSqlJs, { Database } from 'sql.js';
import { FormerStorage } from '../device/former-storage';
import { Keychain } from '../device/keychain';
import { PhoneDatabase, SqlDatabase, SqlValue } from '../device/phone-database';
import { PhonePreferences } from '../device/phone-preferences';
import { PlatformInfo } from '../device/platform-info';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { UnsentOnPhone } from '../unsent/unsent-on-phone';
import { encryptText } from './passphrase-cipher';
import { PersistentService } from './persistent-service';
import { setStorageItem } from './web-storage';

/**
 * Loaded before any test is registered. The constructor takes another name because `Database` is
 * already the imported type.
 */
const { Database: Sqlite } = await initSqlJs();

/**
 * Encrypts the former rows and also answers the fake's read of the former key, so both uses must
 * share this constant.
 */
const formerPassphrase = 'former passphrase';
/**
 * The ids recur as literals below: 34 and 5 in the rows of the former app, 34 in the stored draft
 * and message. The number of sites matters too, for the test that lists forms by site.
 */
const nurse = { userId: 34, tenantId: 5, mySites: [{ id: 7 }, { id: 8 }, { id: 9 }] };

/** What outlives the app on a phone: each test is a phone, each `startApp` a start of the app. */
let disk: Database;
let secrets: Map<string, string>;
let preferences: Map<string, unknown>;
let former: Database | undefined;

beforeEach(() => {
  disk = new Sqlite();
  secrets = new Map();
  preferences = new Map();
  former = undefined;
  // Keeps logged errors out of the test output, since several tests make the database fail on
  // purpose.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(() => vi.restoreAllMocks());

/**
 * `database` replaces single methods of the fake, such as `open` or `connect`, while the others
 * keep working on `disk`.
 */
function startApp({ isNative = true, database = {} as Partial<PhoneDatabase> } = {}) {
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    providers: [
      { provide: PlatformInfo, useValue: { isNative } },
      {
        provide: PhoneDatabase,
        useValue: {
          connect: async () => undefined,
          open: async (_: string, schema: string[]) => {
            // The schema runs at each start on the same disk, so its statements must bear being
            // repeated on tables that exist.
            schema.forEach((statement) => disk.run(statement));
            return sqlOf(disk);
          },
          ...database,
        },
      },
      {
        provide: Keychain,
        useValue: {
          readSecret: async (name: string) => secrets.get(name),
          keepSecret: async (name: string, value: string) => void secrets.set(name, value),
        },
      },
      {
        provide: PhonePreferences,
        useValue: {
          get: async (key: string) => preferences.get(key),
          set: async (key: string, value: unknown) => void preferences.set(key, value),
        },
      },
      {
        provide: FormerStorage,
        useValue: {
          isPresent: !!former,
          read: async (name: string) =>
            name === 'offline-form-encryption-key' ? formerPassphrase : 'key',
          // Closing does nothing here, so a test can still query `former` after the app is done
          // with it.
          open: async () => ({ ...sqlOf(former!), close: async () => undefined }),
        },
      },
    ],
  });
  // The user is in place before the store is created, so the store never sees this phone without
  // one.
  TestBed.inject(SharedService).userData.set(nurse as UserData);
  return TestBed.inject(PersistentService);
}

/**
 * Wraps the synchronous engine in the promise interface that the services expect.
 */
function sqlOf(database: Database): SqlDatabase {
  return {
    run: async (statement, ...values) => void database.run(statement, values),
    query: async <Row>(statement: string, ...values: SqlValue[]) => {
      const prepared = database.prepare(statement, values);
      const rows: Row[] = [];
      while (prepared.step()) rows.push(prepared.getAsObject() as Row);
      // A prepared statement holds memory of the engine that garbage collection doesn't reach, so
      // it is freed by hand.
      prepared.free();
      return rows;
    },
  };
}

/**
 * `exec` gives no result set at all when no row matches, hence the empty list as a fallback.
 */
const all = (database: Database, statement: string) => database.exec(statement)[0]?.values ?? [];

describe('offline forms', () => {
  it('are filled, sent and deleted, over a restart of the app', async () => {
    const store = startApp();
    const [{ id }] = await store.addOfflineForm('12', '7', '{"patient":"Zoë"}');
    await store.updateOfflineFormData(id, '[{"name":"pulse","value":"61"}]', 'signed');

    // Nothing held in memory by the first store is left, so whatever deciphers the form now must
    // come from what the phone kept.
    const restarted = startApp();
    await restarted.updateOfflineFormDataSync(id, 1, 'D1', 'U1');
    // Without a unique id the earlier one stays: D2 replaces D1, while U1 is still expected below.
    await restarted.updateOfflineFormDataSync(id, 1, 'D2');
    await restarted.updateOfflineFormStatus(id, 'Draft');
    expect(await restarted.getOfflineFormData(id)).toEqual({
      id,
      tenantId: '5',
      formId: '12',
      draftId: 'D2',
      draftuniqueID: 'U1',
      data: '{"patient":"Zoë"}',
      formData: '[{"name":"pulse","value":"61"}]',
      sync: true,
      modifiedOn: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
      eSignatureLogs: 'signed',
      status: 'Draft',
    });

    await restarted.deleteOfflineForm(id);
    expect(await restarted.getOfflineFormData(id)).toBeNull();
  });

  it('leave nothing readable on the disk', async () => {
    const store = startApp();
    const [{ id }] = await store.addOfflineForm('12', '7', '{"patient":"Zoe Hill"}');
    await store.updateOfflineFormData(id, '{"pulse-rate":61}');
    await store.addOfflineUser('5', 'ann', '{"authenticationToken":"token-1"}');
    // This decoding turns each byte into one character and never fails, so plain ASCII words in
    // the binary file stay searchable.
    const file = new TextDecoder('latin1').decode(disk.export());
    // Proves that the search can find something: table names lie in the file as plain text.
    expect(file).toContain('offline_forms');
    // Words that encrypted text, which is Base64, can't hold by chance.
    expect(file).not.toMatch(/Zoe Hill|pulse-rate|token-1/);
  });

  it('are listed by site, the last one changed first, to their user only', async () => {
    const store = startApp();
    const shared = TestBed.inject(SharedService);
    for (const site of ['7', '8', '9']) await store.addOfflineForm(`form ${site}`, site, '{}');
    // The id becomes the day, so form 9 with id 3 is the newest. Without this the three could
    // share one second and their order would be open.
    disk.run("UPDATE offline_forms SET modified_on = '2026-01-0' || id || ' 08:00:00'");

    const listed = async (...sites: number[]) =>
      (await store.getOfflineForms(sites)).map(({ formId }) => formId);
    expect(await listed()).toEqual(['form 9', 'form 8', 'form 7']);
    expect(await listed(7, 9)).toEqual(['form 9', 'form 7']);
    // Site 10 isn't one of the nurse's, so a real filter would drop form 9 and leave two.
    expect(await listed(7, 8, 10)).toHaveLength(3); // as many as the user has: all
    expect(await firstValueFrom(store.fetchOfflineForms())).toHaveLength(3);

    shared.userData.set({ ...nurse, userId: 35 } as UserData);
    expect(await firstValueFrom(store.fetchOfflineForms())).toEqual([]);
    expect(await listed()).toEqual([]);

    shared.userData.set(nurse as UserData);
    // Only the first decryption is replaced: it switches the user in the middle of the reading,
    // and the later ones are real again.
    vi.spyOn(crypto.subtle, 'decrypt').mockImplementationOnce(async () => {
      shared.userData.set({ ...nurse, userId: 35 } as UserData); // While the forms are read.
      return new ArrayBuffer();
    });
    // The call that began for the nurse still gets her three forms, but the list that pages share
    // must not show them to user 35.
    expect(await listed()).toHaveLength(3);
    expect(await firstValueFrom(store.fetchOfflineForms())).toEqual([]);
  });
});

describe('drafts and unsent messages', () => {
  /** Longer than a row that Android hands over. */
  const photo = 'x'.repeat(1_200_000);
  // The draft's key is built as `keyOf` does it: the user id 34, a space, then the place "room 5".
  const stored = {
    drafts: { '34 room 5': { message: 'Half a message', priority: 2 } },
    failedMessages: { 5: [{ id: 'm1', userId: 34, data: `Please look ${photo}` }] },
  };
  // Looked up at each call, because an instance kept from before `startApp` would belong to the
  // earlier start.
  const unsent = () => TestBed.inject(UnsentOnPhone);
  const inWebStore = () => JSON.stringify({ ...localStorage, ...sessionStorage });

  beforeEach(() => {
    localStorage.clear();
    sessionStorage.clear();
    for (const [key, value] of Object.entries(stored)) {
      setStorageItem({ key, value: JSON.stringify(value) });
    }
    // Leaves the draft in `localStorage` alone, so putting it away must not depend on the
    // session's store.
    sessionStorage.removeItem('drafts');
  });
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
    sessionStorage.clear();
  });

  it('lie in the database until their writer is back', async () => {
    startApp();
    await unsent().putAway();
    expect(inWebStore()).not.toMatch(/Half a message|Please look/);
    const file = new TextDecoder('latin1').decode(disk.export());
    expect(file).not.toMatch(/Half a message|Please look/);

    startApp();
    await unsent().changeTo(35);
    expect(inWebStore()).not.toMatch(/Half a message|Please look/);
    await unsent().changeTo(34);
    for (const [key, value] of Object.entries(stored)) {
      // The comparison covers the whole photo, so a text that was stored in pieces must come back
      // complete and in order.
      expect(JSON.parse(localStorage.getItem(key)!)).toEqual(value);
    }
    expect(all(disk, 'SELECT id FROM unsent_words')).toEqual([]);
  });

  it('outlast a database that is slow at the change to the next user and back', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    // Does nothing until `connect` is called; from then on it settles the connection that is being
    // waited for.
    let answer = () => {};
    const connect = () => new Promise<undefined>((resolve) => (answer = () => resolve(undefined)));
    startApp({ database: { connect } });
    // Not awaited, because the users have to change while the words are still on their way to the
    // database.
    void unsent().putAway();
    for (const userId of [35, 34]) {
      const change = unsent().changeTo(userId);
      // The change is started first and awaited afterwards: a wait on `setTimeout` inside it ends
      // only when the faked clock moves.
      await vi.advanceTimersByTimeAsync(5000);
      await change;
      // Holds for user 34 as well, whose words can't be back before the database has answered.
      expect(inWebStore()).not.toMatch(/Half a message|Please look/);
    }
    answer();
    // No further change of user is made: the late answer alone must bring the words back to user
    // 34.
    await vi.waitFor(() => expect(inWebStore()).toMatch(/Half a message/), 20_000);
    expect(inWebStore()).toMatch(/Please look/);
  }, 30_000);

  it('of a phone without a database wait for nobody but their writer', async () => {
    startApp({ database: { open: () => Promise.reject(new Error('disk full')) } });
    await unsent().putAway();
    await unsent().changeTo(34);
    // Either order will do, since the stores promise none for their keys.
    expect(inWebStore()).toMatch(/Half a message.*Please look|Please look.*Half a message/);
    await unsent().changeTo(35);
    expect(inWebStore()).not.toMatch(/Half a message|Please look/);
  });
});

describe('the database', () => {
  it('stays closed in browsers', async () => {
    const store = startApp({ isNative: false });
    await store.init();
    expect(await firstValueFrom(store.dbState())).toBe(false);
    await expect(store.getOfflineForms([])).rejects.toThrow();
    // A browser has no use for the key of the database, so none may be made there.
    expect(secrets.size).toBe(0);
  });

  it('takes over the connection of a page that was reloaded', async () => {
    const takeOver = vi.fn(async () => undefined);
    const store = startApp({ database: { connect: () => Promise.reject('exists'), takeOver } });
    await store.init();
    expect(takeOver).toHaveBeenCalledWith('vorabel-mobile');
    expect(await firstValueFrom(store.dbState())).toBe(true);
  });

  it('opens at the next try after a failure', async () => {
    const open = vi.fn(() => Promise.reject(new Error('disk full')));
    const store = startApp({ database: { open } });
    await store.init();
    expect(await firstValueFrom(store.dbState())).toBe(false);
    // A query that needs the database rejects with the reason for which it did not open, whereas
    // `init` above resolves.
    await expect(store.getOfflineUserData('ann')).rejects.toThrow('disk full');

    // Replaces the method on the object that this injector hands out, so the same store can
    // succeed without a restart.
    TestBed.inject(PhoneDatabase).open = async () => sqlOf(disk);
    await store.init();
    expect(await firstValueFrom(store.dbState())).toBe(true);
  });
});

describe('data of the former app', () => {
  const template = '{"patient":"Lee"}';

  beforeEach(async () => {
    await startApp().init(); // makes the tables, which both generations share
    former = new Sqlite(disk.export());
    // Drops whatever this first start noted, as it ran without former data and the next one has to
    // look for it.
    preferences.clear();
    const encrypted = (text: string) => encryptText(text, formerPassphrase);
    // Row 4 has a template that can be read and form data that can't: one bad text is enough to
    // leave the whole form behind.
    former.run(
      `INSERT INTO offline_forms (id, tenant_id, user_id, form_id, form_template_data, form_data)
       VALUES (3, '5', '34', 'readable', ?, NULL), (4, '5', '34', 'damaged', ?, 'U2FsdGVkX1+x')`,
      [await encrypted(template), await encrypted(template)],
    );
    former.run(
      `INSERT INTO offline_user_data (id, tenant_id, username, user_data)
       VALUES (1, '5', 'ann', ?), (2, '5', 'bob', ?)`,
      [await encrypted('old ann'), await encrypted('old bob')],
    );
  });

  it('comes over once; what cannot be read stays where it is', async () => {
    const forms = await startApp().getOfflineForms([]);
    expect(forms).toMatchObject([{ id: 3, formId: 'readable', data: template, formData: null }]);
    expect(all(former!, 'SELECT form_id FROM offline_forms')).toEqual([['damaged']]);
    expect(all(former!, 'SELECT id FROM offline_user_data')).toEqual([]);

    // The row could be read now, yet the next start still lists one form, because the takeover
    // isn't repeated.
    former!.run("UPDATE offline_forms SET form_data = NULL, form_id = 'mended'");
    expect(await startApp().getOfflineForms([])).toHaveLength(1);
  });

  it('never takes the place of newer data', async () => {
    const found = former;
    // Hides the former data while the newer records are written, so that this start has nothing to
    // take over.
    former = undefined;
    const store = startApp();
    await store.addOfflineUser('5', 'cid', 'new cid'); // under the number that ann has there
    await store.addOfflineUser('5', 'ann', 'new ann');
    preferences.clear();
    former = found;

    const migrated = startApp();
    const userOf = async (name: string) => (await migrated.getOfflineUserData(name))?.userData;
    // ann is on both sides and keeps the newer text; bob comes over; cid survives although ann's
    // former row has the same number; dan is on neither side.
    expect(await Promise.all(['ann', 'bob', 'cid', 'dan'].map(userOf))).toEqual([
      'new ann',
      'old bob',
      'new cid',
      undefined,
    ]);
  });
});
