/*
 * Tests the patient search and the life of alternate contacts over the API: who sees them, what a
 * change of status takes away, and how a former contact can return. Each test gets a fresh
 * platform and adds its own people to the world, then acts through the endpoints and compares the
 * answers or the world afterwards. Most calls go through call, which opens a session for the given
 * person, so a test can act as somebody it has just created.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addContact, addPatient, addVirtualPatient } from '../../world/builders';
import { linksIn } from '../../world/mailbox';
import { actsFor, type Person } from '../../world/people';
import { addSignatureRequest, worklistOf as documentListOf } from '../documents/requests';
import { addForm, worklistOf as formListOf } from '../forms/entries';
import { demoDelivery } from '../profile-support/deliveries';
import { contactStatusCodes as codes } from './alternate-contacts';

/**
 * Serves both as the patient's date of birth and as the contact's answer when linking, so the two
 * match.
 */
const born = '03/07/1950';

let platform: RunningPlatform;

beforeEach(async () => {
  platform = await startPlatform();
});
afterEach(() => platform.close());

/**
 * Without a user no session header is sent, as signing in and opening a mailed link need. The HTTP
 * status gets its own name because answers can carry a status of their own, which would overwrite
 * it in the merged object.
 */
async function call(user: Person | undefined, endpoint: string, body?: object, version = 'v4') {
  const answer = await callServer(platform, 'api', `/clinic/vorabel/${version}/${endpoint}`, {
    method: body ? 'POST' : 'GET',
    headers: user ? { 'authentication-token': platform.sessions.open(user).token } : {},
    body: body && JSON.stringify(body),
  });
  return { httpStatus: answer.status, ...(await answer.json()) };
}

describe('the patient search', () => {
  // The person at site 12 is missing for the nurse even when 12 is asked for, since the filter by
  // site cannot widen what she may read. The one at the linked branch appears for staff whatever
  // the sites, but not for the partner. Asking for "9,12" drops the patient at site 7.
  it.each([
    ['nurse', 'zebra', '0', ['Abe', 'Bea', 'Dot']],
    ['scheduler', 'zebra', '0', ['Abe', 'Bea', 'Cy', 'Dot']],
    ['nurse', 'zebra', '9,12', ['Bea', 'Dot']],
    ['partner', 'zebra', '0', ['Abe']],
    ['nurse', 'Zebra, bea', '0', ['Bea']],
    ['nurse', 'z-77', '0', ['Abe']],
    ['patient', 'zebra', '0', 403],
    ['caregiver', 'zebra', '0', 403],
  ] as const)(
    'gives the %s for "%s" at the sites %s: %j',
    async (account, searchText, siteIds, found) => {
      const { world } = platform;
      // The inner siteIds are the person's own sites and hide the ones searched for, which have
      // the same name.
      const zebra = (firstName: string, ...siteIds: number[]) => ({
        firstName,
        lastName: 'Zebra',
        siteIds,
      });
      // People are added out of alphabetical order, so the expected lists also prove the sorting.
      addPatient(world, { ...zebra('Dot'), branchId: world.linkedBranches[0].id });
      addPatient(world, zebra('Cy', 12));
      addVirtualPatient(world, zebra('Bea', 9));
      const abe = addPatient(world, { ...zebra('Abe', 7), mrn: 'Z-77' });
      // This contact matches the word "zebra" too, and the expected lists leave the contact out:
      // the search is for patients and caregivers.
      addContact(world, [abe], { lastName: 'Zebra' });

      const { data, httpStatus } = await call(
        platform.account(account),
        ApiEndpoints.checkPatientForCaregiverDocument,
        { operation: 'search', searchText, siteIds },
      );
      // A refusal carries no list in data, so map is missing and the HTTP status is compared
      // instead.
      expect(data.map?.(({ firstname }: { firstname: string }) => firstname) ?? httpStatus).toEqual(
        found,
      );
    },
  );

  it('tells the choosers who is enrolled, and what a document says of the patient', async () => {
    addPatient(platform.world, { firstName: 'Abe', lastName: 'Zebra', gender: 'Male' });
    addVirtualPatient(platform.world, { firstName: 'Bea', lastName: 'Zebra' });
    const { data } = await call(
      platform.account('scheduler'),
      ApiEndpoints.checkPatientForCaregiverDocument,
      { operation: 'search', searchText: 'zebra' },
    );
    // The search sorts by first name within a last name, so the enrolled patient comes first and
    // the virtual one second.
    expect(data).toMatchObject([
      { passwordStatus: 'true', gender: 'Male' },
      { passwordStatus: 'false' },
    ]);
  });
});

describe('alternate contacts', () => {
  const list = (user: Person, { id }: Person, more = '') =>
    call(user, `${ApiEndpoints.getAlternateContacts}?tenantId=5&patientId=${id}${more}`);
  // Speaks for the contact's first patient alone, so a contact of two keeps the second untouched.
  // For a person without patientIds the field is undefined and drops out of the JSON.
  const setStatus = (user: Person, { id, patientIds }: Person, status: number) =>
    call(user, ApiEndpoints.createAlternateContact, {
      action: 'statusUpdate',
      contactId: id,
      patientId: patientIds?.[0],
      status,
    });
  const signIn = ({ username, password }: Person) =>
    call(undefined, ApiEndpoints.loginApi, { username, password });

  it("are kept from other sites and patients, and a patient's id changes nothing", async () => {
    const patient = addPatient(platform.world, { siteIds: [12] });
    const contact = addContact(platform.world, [patient]);
    const before = structuredClone([patient, contact]);

    // Promise.all keeps the order of the calls, so the statuses below line up with them. The nurse
    // and the other patient may not list, the nurse cannot find the contact, and the patient may
    // not change a status. The scheduler fails twice: first with a patient's id in place of a
    // contact's, then with the status 7.
    const refusals = await Promise.all([
      list(platform.account('nurse'), patient),
      list(platform.account('patient'), patient),
      setStatus(platform.account('nurse'), contact, 2),
      setStatus(patient, contact, 2),
      setStatus(platform.account('scheduler'), patient, 0),
      setStatus(platform.account('scheduler'), contact, 7),
    ]);
    expect(refusals.map(({ httpStatus }) => httpStatus)).toEqual([403, 403, 404, 403, 404, 422]);
    expect([patient, contact]).toEqual(before);
  });

  it('act for nobody while they are inactive', async () => {
    const nurse = platform.account('nurse');
    const patient = addPatient(platform.world);
    const contact = addContact(platform.world, [patient]);
    const { authenticationToken } = await signIn(contact);
    // Proves that the session was open before the change; otherwise its absence afterwards would
    // mean nothing.
    expect(platform.sessions.find(authenticationToken)).toBeDefined();

    await setStatus(nurse, contact, 2);
    // Becoming inactive ends the session already open as well as barring a new sign-in.
    expect(platform.sessions.find(authenticationToken)).toBeUndefined();
    expect(await signIn(contact)).not.toHaveProperty('authenticationToken');
    // The contact drops out of the list of active ones but stays in the full list with the new
    // status, so staff can still find her.
    expect((await list(nurse, patient, '&isActive=1')).data).toEqual([]);
    expect((await list(nurse, patient)).data).toMatchObject([{ status: '2' }]);
  });

  it('lose what is open for a patient with her, and keep the rest', async () => {
    const { world } = platform;
    const patients = [addPatient(world), addPatient(world)];
    const contact = addContact(world, patients);
    // Each patient gets one open and one completed form, a signature request and a delivery, all
    // for the same contact.
    patients.forEach(({ id }, index) => {
      addForm(world, { recipientId: contact.id, patientId: id });
      addForm(world, { recipientId: contact.id, patientId: id, state: 'completed' });
      addSignatureRequest(world, { recipientId: contact.id, actsForPatientId: id });
      world.deliveries.push(demoDelivery(index, id, 1, 1));
    });
    // A function and not a value, because the counts must be taken afresh after the status
    // changes. Forms and documents are counted with the worklist rules, deliveries through the
    // endpoint as the contact sees them.
    const open = async () => ({
      forms: world.forms.filter((one) => formListOf(world, one, contact)).length,
      documents: world.signatureRequests.filter((one) => documentListOf(world, one, contact))
        .length,
      deliveries: (await call(contact, ApiEndpoints.getDeliveryListing)).totalCount,
    });
    // Two patients with two forms, one document and one delivery each give 4, 2 and 2.
    expect(await open()).toEqual({ forms: 4, documents: 2, deliveries: 2 });
    await setStatus(platform.account('nurse'), contact, codes.inactive);
    // The first patient's open form, document and delivery are gone. The completed form stays, so
    // 3 forms are left and not 2.
    expect(await open()).toEqual({ forms: 3, documents: 1, deliveries: 1 });
  });

  it.each(['inactive', 'deleted'] as const)(
    'who are %s may be asked to look after another patient, and sign in again',
    async (status) => {
      const { world } = platform;
      // The contact starts out tied to the former patient alone. The second one gets the known
      // birth date, which the contact has to give later.
      const [former, patient] = [addPatient(world), addPatient(world, { dateOfBirth: born })];
      const contact = addContact(world, [former]);
      await setStatus(platform.account('nurse'), contact, codes[status]);
      const who = { patientId: patient.id, contactId: contact.id };
      const scheduler = platform.account('scheduler');
      await call(scheduler, ApiEndpoints.createAlternateContact, {
        action: 'insertRelation',
        ...who,
      });
      // The link reaches the contact's mailbox through this call, so it has to come before the
      // mailbox is read.
      await call(
        scheduler,
        ApiEndpoints.sendNotificationEmail,
        { data: { patientId: patient.id, recipientId: contact.id } },
        'v5',
      );
      const [link] = world.mailbox.of(contact).flatMap(linksIn);
      const token = new URL(link).searchParams.get('token');
      const { data } = await call(undefined, `${ApiEndpoints.tokenValidate}?token=${token}`);
      // The new tie is still pending here: staff asked for it, and the contact has yet to confirm.
      expect(data).toMatchObject({ patientData: { associationStatus: 'pending' } });
      // The contact confirms with the patient's date of birth.
      await call(
        contact,
        ApiEndpoints.associationRequestValidation,
        { data: { patientId: patient.id, dob: born, action: 'linkPatient' } },
        'v5',
      );
      expect(await signIn(contact)).toHaveProperty('authenticationToken');
      // Accepting the new patient does not bring back the tie to the former one.
      expect([former, patient].map((one) => actsFor(contact, one))).toEqual([false, true]);
    },
  );

  it("can't sign in without an account, with their empty password either", async () => {
    // The account state "none" stands for a contact who was never enrolled, and signIn sends
    // whatever password that person has in the world.
    const contact = addContact(platform.world, [platform.account('patient')], { account: 'none' });
    expect(await signIn(contact)).toMatchObject({ code: 401 });
  });
});
