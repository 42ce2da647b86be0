/*
 * Checks over the running servers that the ways to a patient's record agree on who may read it. A
 * fresh platform is started for each test and closed after it, so changes in one test do not reach
 * the next. The tests go through call, which opens a session for a named account. They rely on the
 * seeded ids of patients, documents and addresses.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { AccountName } from '../../platform';
import type { ServerName } from '../../server/servers';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';

describe("who gets at a patient's record", () => {
  let platform: RunningPlatform;

  beforeEach(async () => {
    platform = await startPlatform();
  });

  afterEach(() => platform.close());

  // GraphQL endpoints read the session token from a different header than the others, so the
  // header is chosen by the path. Giving a body turns the call into a POST.
  function call(who: AccountName, server: ServerName, path: string, body?: object) {
    const { token } = platform.openSession(who);
    const isGraphql = path.endsWith('graphql');
    return callServer(platform, server, path, {
      headers: { [isGraphql ? 'authorizationtoken' : 'Authentication-Token']: token },
      ...(body && { method: 'POST', body: JSON.stringify(body) }),
    });
  }

  // Looks for an id in the raw text, because the fields refuse in different ways: patientUsers
  // gives an empty list, the addresses and documents an error. Neither contains an id, so both
  // count as no.
  async function answers(who: AccountName, field: string): Promise<boolean> {
    const query = `{ getSessionTenant(sessionToken: "") { found: ${field} } }`;
    const reply = await (await call(who, 'api', '/graphql', { query })).text();
    return reply.includes('"id":');
  }

  // Maria Santos is at Harbour Street, George Whitlock at Eastgate.
  it.each<[AccountName, number, number, boolean]>([
    ['nurse', 62, 88_004, true],
    ['partner', 62, 88_004, false],
    ['patient', 61, 88_001, true],
    ['patient', 62, 88_004, false],
    ['caregiver', 62, 88_004, true],
    ['caregiver', 61, 88_001, false],
  ])('the %s and patient %i', async (who, id, documentId, may) => {
    const { getAdmissionDetails, getAdmissionSearchList } = ApiEndpoints;
    // This field sits on the root query and not under the session's tenant, so it cannot go
    // through answers.
    const query = `{ siteListByUserId(userId: ${id}, crossTenantId: 5) { data { id } } }`;
    const results = [
      (await (await call(who, 'api', '/graphql', { query })).text()).includes('"id":'),
      await answers(who, `patientUsers(id: ${id}) { id }`),
      await answers(who, `patientExternalAddress(patientId: ${id}) { data { id } }`),
      await answers(who, `patientDocuments(patientId: ${id}) { data { id } }`),
      (await call(who, 'files', `/api/cmis/${documentId}.json`)).ok,
      (await call(who, 'core', `/${getAdmissionSearchList}`, { patientIds: [id] })).ok,
      (await call(who, 'core', `/${getAdmissionDetails}adm-${id}-1`)).ok,
    ];
    // The seven results must all equal the expected one. Comparing them as a list shows by
    // position which way in disagrees.
    expect(results).toEqual(results.map(() => may));
  });

  it("lists the patients of the user's sites, to those with the privilege", async () => {
    const query = '{ patientExternalInfo(sessionId: "") { data { id } } }';
    const list = async (who: AccountName) =>
      (await call(who, 'middleware', '/graphql', { query })).text();
    // Walter Hale is at Millbrook, where the nurse does not work.
    expect(await list('scheduler')).toContain('{"id":64}');
    expect(await list('nurse')).not.toContain('{"id":64}');
    expect(await list('partner')).toContain('You may not');
  });

  // Address ids are 7000 plus the patient's id. In the last case 7061 belongs to patient 61 while
  // the body names 62, so it stops with 409 although its type and first line are filled in.
  it.each<[AccountName, object, number]>([
    ['patient', { id: 7061, action: 'delete' }, 403],
    ['nurse', { id: 7064, action: 'delete' }, 404],
    ['nurse', { id: 7061, action: 'update', userId: 62, category: 'home', line1: 'Other' }, 409],
  ])('lets the %s change no address by %j', async (who, body, status) => {
    // The copy has to be deep: an update writes into the address objects themselves, so a plain
    // reference would change along with them and the comparison would prove nothing.
    const before = structuredClone(platform.world.patientAddresses);
    const path = `/app/vorabel/v4/${ApiEndpoints.deleteUpdatePatientAddress}`;
    expect(await (await call(who, 'api', path, body)).json()).toMatchObject({ status });
    expect(platform.world.patientAddresses).toEqual(before);
  });
});
