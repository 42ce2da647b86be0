/*
 * Tests sending, signing and approving against a platform started afresh for each test. Most tests
 * build a request with sent(), which sends a draft as the nurse, its owner, and then call sign()
 * with values keyed by the position of their fields. One goes through the server instead, to see
 * who is told, and the last checks the text size of marksOf alone.
 */
import { createCanvas } from '@napi-rs/canvas';

import type { SignatureRequestType } from '../../../src/app/document-center/records';
import type { SignaturePaletteInput } from '../../../src/app/document-signing/wire.records';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { demoAccounts } from '../../world/people';
import { requestRecord } from '../documents/request-record';
import { addRequestType, savedField } from '../documents/request-types';
import { addSignatureRequest, type SignatureRequest } from '../documents/requests';
import { marksOf } from './marks';
import { sendFields } from './send-fields';
import { signDocument } from './sign-document';

// The first test that stamps loads the PDF packages.
vi.setConfig({ testTimeout: 60_000 });

const { nurse, patient, scheduler, caregiver } = demoAccounts;
/**
 * A real picture, because values for signature fields are checked to be PNG.
 */
const png = createCanvas(30, 10).toBuffer('image/png').toString('base64');
let platform: RunningPlatform;

beforeEach(async () => {
  platform = await startPlatform();
});

afterEach(() => platform.close());

/**
 * Fills up each partial field with the defaults of savedField, so a test names only what matters
 * to it.
 */
function send(request: SignatureRequest, fields: Partial<SignaturePaletteInput>[], userId = nurse) {
  const inputs = fields.map(
    (field) => ({ ...savedField({ id: 0 }), ...field }) as SignaturePaletteInput,
  );
  return sendFields(platform.world, request, platform.world.person(userId), inputs);
}

/**
 * The scheduler is the associate here, so fields for patient, nurse and scheduler are all
 * accepted.
 */
async function sent(
  fields: Partial<SignaturePaletteInput>[],
  type: Partial<SignatureRequestType> = {},
) {
  const typeId = addRequestType(platform.world, type).id;
  const request = addSignatureRequest(platform.world, {
    typeId,
    status: 'DRAFT',
    associateId: scheduler,
  });
  await send(request, fields);
  return request;
}

/** @param values by the position of their field */
function sign(
  request: SignatureRequest,
  userId: number,
  values: Record<number, string>,
  isFinal = true,
) {
  // Object.entries turns the positions into strings, hence Number() for the lookup of the field's
  // id.
  const items = Object.entries(values).map(([index, signature]) => ({
    documentId: request.fields[Number(index)].id,
    signature,
  }));
  return signDocument(platform.world, request, platform.world.person(userId), items, isFinal);
}

it('takes the fields once, from the owner, for the signers only', async () => {
  const request = addSignatureRequest(platform.world, { status: 'DRAFT' });
  // Both refusals leave the request a draft, or the send after them would fail.
  await expect(send(request, [{ fieldForUser: patient }], patient)).rejects.toThrow('owner');
  await expect(send(request, [{ fieldForUser: caregiver }])).rejects.toThrow('does not sign');
  await send(request, [{ fieldForUser: patient, horizontalSpaceLeft: 125 }]);
  // The left edge moves from 125 to 100, as the palette's alignment offset is taken off.
  expect(request).toMatchObject({ status: 'PENDING', fields: [{ horizontalSpaceLeft: 100 }] });
  await expect(send(request, [{ fieldForUser: patient }])).rejects.toThrow('sent already');
});

it('moves a field that lies beside its page onto it', async () => {
  const beside = { fieldForUser: patient, horizontalSpaceLeft: 3000, verticalSpaceTop: 3000 };
  const { fields } = await sent([
    { ...beside, signaturePaletteWidth: 400, signaturePaletteHeight: 100 },
    { ...beside, paletteType: 'Checkbox', checkboxLabel: false },
  ]);
  // The page is 1700 by 2200 pixels: 1700 - 400 = 1300 and 2200 - 100 = 2100 for the first field.
  // The checkbox has no label, so its side of 32 counts: 1668 and 2168.
  expect(
    fields.map((one) => [one.horizontalSpaceLeft, one.verticalSpaceTop].map(Math.round)),
  ).toEqual([
    [1300, 2100],
    [1668, 2168],
  ]);
});

it('refuses strangers, bad pictures and empty mandatory fields, and changes nothing', async () => {
  const request = await sent([
    { fieldForUser: patient },
    { fieldForUser: patient, paletteType: 'Text' },
  ]);
  // A deep copy, since signing changes the request object in place.
  const before = structuredClone(request);
  await expect(sign(request, caregiver, { 0: png, 1: 'a' })).rejects.toThrow('no signer');
  // Valid base64, but no PNG inside.
  await expect(sign(request, patient, { 0: btoa('<svg/>'), 1: 'a' })).rejects.toThrow('PNG');
  // The picture is fine this time, so the refusal comes from the text field, which holds only a
  // blank and line breaks.
  await expect(sign(request, patient, { 0: png, 1: ' <br/><br/>' })).rejects.toThrow('mandatory');
  expect(request).toEqual(before);
});

it("ignores what is not the caller's, refuses who has nothing left, and has the approver come last", async () => {
  const request = await sent([
    { fieldForUser: patient },
    { fieldForUser: scheduler },
    { fieldForUser: nurse, pendingApproveUser: true },
  ]);
  // The nurse's field is for approval, and two signers are still open, so nothing is due from her
  // yet.
  await expect(sign(request, nurse, { 0: png, 2: png })).rejects.toThrow("can't sign");
  // The value for the scheduler's field is dropped without an error; only the patient's own field
  // gets stamped.
  await sign(request, patient, { 0: png, 1: png });
  expect(request.fields.map((field) => Boolean(field.isStamped))).toEqual([true, false, false]);
  // The request is still open here, so this answer comes from the patient's stamped field and not
  // from the request's status.
  await expect(sign(request, patient, { 0: png })).rejects.toThrow('already been submitted');
  await sign(request, scheduler, { 1: png });
  expect(request.status).toBe('SIGN_APPROVAL');
  await sign(request, nurse, { 2: png });
  await expect(sign(request, nurse, { 2: png })).rejects.toThrow('already been submitted');
});

it('tells of an approved document by itself, since apps say nothing', async () => {
  const fields = [{ fieldForUser: patient }, { fieldForUser: nurse, pendingApproveUser: true }];
  const request = await sent(
    fields.map((field) => ({ ...field, mandatory: false })),
    { allowPendingApproveSignature: true },
  );
  // With no value sent, a final call stamps the patient's field with an empty string, which passes
  // because the field isn't mandatory.
  await sign(request, patient, {});
  const { token } = platform.sessions.open(platform.world.person(nurse));
  // Set up after the patient has signed, so that only messages of the approval are counted.
  const told = vi.spyOn(platform.sockets, 'send');
  const params = `{
    contentID: ${request.id}, documentName: "", documentpageSize: "", snapAndSaveApprove: true
  }`;
  // Goes through the server with the nurse's session, so the whole route runs and not signDocument
  // alone.
  await callServer(platform, 'middleware', '/graphql', {
    method: 'POST',
    headers: { authorizationtoken: token, 'Content-Type': 'application/json' },
    body: JSON.stringify({
      query: `mutation { signDocument(sessionId: "${token}", params: ${params}) { id } }`,
    }),
  });
  expect(request.status).toBe('SIGNED');
  expect(told.mock.calls.map(([person]) => person.id)).toEqual([nurse, patient, scheduler]);
});

it("gives the owner the staff's fields as signer 0 where they sign on his device", async () => {
  const request = await sent([{ fieldForUser: scheduler }], { obtainSignature: true });
  const signerFor = (userId: number) =>
    requestRecord(platform.world, request, platform.world.person(userId)).document
      .signaturePalette?.[0].fieldForUser;
  // The same field is shown as signer 0 to the owner but under the scheduler's own id to the
  // scheduler.
  expect([signerFor(nurse), signerFor(scheduler)]).toEqual([0, scheduler]);
  // Not final: the value is kept but not stamped, so the current file is still the original.
  await sign(request, nurse, { 0: png }, false);
  expect(request).toMatchObject({
    status: 'SANP_SIGN_APPROVAL',
    currentFile: request.originalFile,
  });
  // Sends no values; the one kept before is taken up and stamped.
  await sign(request, nurse, {});
  expect(request.status).toBe('SIGNED');
});

it('shrinks a text until its widest line fits', () => {
  const field = {
    ...savedField({ id: 1, paletteType: 'Text', signaturePaletteWidth: 100 }),
    fieldForUser: 0,
  };
  // Each character counts as 1 wide, so the widest line measures 10 and a box of 100 gives size
  // 10. The shorter line gets the same size.
  const { lines } = marksOf({ ...field, value: 'ab<br/>0123456789' }, false, (text) => text.length);
  expect(lines).toMatchObject([
    { text: 'ab', size: 10 },
    { text: '0123456789', size: 10 },
  ]);
});
