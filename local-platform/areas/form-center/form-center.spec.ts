/*
 * Tests the form center over HTTP against a running platform: who may send, see, cancel and fill
 * forms, and how worklists are narrowed. Requests go through a helper that signs the given person
 * in, and results are mostly read back through the worklist endpoint. Expectations rest on the
 * demo data, such as form 2001 and the people behind the numeric ids.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { FormWorklistAnswer } from '../../../src/app/form-center';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { demoAccounts } from '../../world/people';
import { demoForms } from '../forms/demo-forms';

const { nurse, scheduler, patient, caregiver, partner } = demoAccounts;
const { cancelForm, getMyFormWorklist, resendFormToRecipients, sendForm } = ApiEndpoints;

let platform: RunningPlatform;
// A new platform for each test, because tests send and cancel forms and edit people's privileges
// and sites directly.
beforeEach(async () => {
  platform = await startPlatform();
});
afterEach(() => platform.close());

/**
 * Opens a session for the person on each call. The method follows from the body, GET without one
 * and POST with one; cancelling passes PUT itself.
 */
function call(userId: number, endpoint: string, body?: object, method = body ? 'POST' : 'GET') {
  const { token } = platform.sessions.open(platform.world.person(userId));
  return callServer(platform, 'api', `/api/vorabel/v4/${endpoint}`, {
    method,
    headers: { 'Authentication-Token': token },
    body: JSON.stringify(body),
  });
}

async function listed(userId: number, query: string) {
  const answer = await call(userId, `${getMyFormWorklist}?${query}`);
  return ((await answer.json()) as FormWorklistAnswer).response;
}

const weekly = { form_id: demoForms.weeklyCheck };

it.each([
  ['by a patient', patient, { ...weekly, recipients: [61] }, 403],
  ['to a patient of another site', nurse, { ...weekly, recipients: [61, 108] }, 404],
  ["to another patient's contact", nurse, { ...weekly, recipients: ['153--61'] }, 404],
  ['to a group that is not its own', nurse, { ...weekly, tagRecipients: '603' }, 403],
  [
    'to a patient as practitioner',
    nurse,
    { form_id: demoForms.availability, recipients: [61] },
    403,
  ],
])('sends nothing %s', async (_case, userId, payload, status) => {
  // The count shows that a refusal leaves nothing behind. It matters most for the mixed list: 61
  // alone may be a valid recipient, but 108 makes the whole request fail.
  const before = platform.world.forms.length;
  expect((await call(userId, sendForm, payload)).status).toBe(status);
  expect(platform.world.forms).toHaveLength(before);
});

it("shows a form to its patient's caregiver, and to nobody else", async () => {
  // Sent for person 62, yet the row names 71 as the recipient, because the caregiver receives it
  // in the patient's place.
  const sent = await call(nurse, sendForm, { ...weekly, recipients: ['62'] });
  const query = `sendId=${((await sent.json()) as { sentId: string }).sentId}`;
  expect(await listed(caregiver, query)).toMatchObject([
    { recipient_id: '71', caregiver_displayname: 'George Whitlock', sender: 'Ann Lee' },
  ]);
  expect(await listed(patient, query)).toEqual([]);
  expect(await listed(scheduler, query)).toEqual([]);
});

it('lets only staff cancel, and reminds of no cancelled form', async () => {
  const cancel = (userId: number) => call(userId, cancelForm, [{ sent_id: 2001 }], 'PUT');
  // The patient can see the form, so the refusal comes inside a normal reply. The scheduler can't,
  // and gets a 404. Both attempts come before the nurse's, since a form that is canceled already
  // would be refused for that reason instead.
  expect(await (await cancel(patient)).json()).toMatchObject({ response: [{ success: false }] });
  expect((await cancel(scheduler)).status).toBe(404);
  await cancel(nurse);
  // Canceling leaves the form's status at pending; the archive flag is what shows it.
  expect(await listed(patient, 'sendId=2001')).toMatchObject([
    { formStatus: 'pending', admin_archived: 2 },
  ]);
  const reminder = await call(nurse, resendFormToRecipients, { previousSendId: 2001 });
  expect(await reminder.json()).not.toHaveProperty('sentId');
});

it('gives a ticket for a form only to its people, and for a new fill only to staff', async () => {
  const ticketStatus = async (userId: number, body: object) => {
    const { token } = platform.sessions.open(platform.world.person(userId));
    const answer = await callServer(platform, 'forms', ApiEndpoints.machformAuthentication, {
      method: 'POST',
      headers: { 'Authentication-Token': token },
      body: JSON.stringify({ formId: demoForms.weeklyCheck, ...body }),
    });
    return answer.status;
  };
  // With the privilege in place, the 403 at the end can't be put down to its absence.
  platform.world.person(patient).privileges.push(Privileges.fillStructuredForms);
  expect(await ticketStatus(patient, { sentId: 2001 })).toBe(200);
  expect(await ticketStatus(caregiver, { sentId: 2001 })).toBe(404);
  // Without a `sentId` the request is for a new fill.
  expect(await ticketStatus(patient, {})).toBe(403);
});

it('narrows a worklist by site', async () => {
  // The same worklist is asked for twice, so the site is the only thing that can empty the second
  // answer.
  expect(await listed(nurse, 'pending=true&siteIds=7')).toHaveLength(1);
  expect(await listed(nurse, 'pending=true&siteIds=9')).toEqual([]);
  // The sender's first site is not the partner's.
  platform.world.person(partner).siteIds = [9];
  await call(nurse, sendForm, { form_id: demoForms.availability, recipients: [partner] });
  expect(await listed(partner, 'pending=true&siteIds=9')).toHaveLength(1);
});
