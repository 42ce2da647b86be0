/*
 * Tests uploading documents and filing finished ones against a running platform. Each test gets a
 * platform of its own, sends real requests to it through small helpers, and then checks the
 * answer, the world behind it, or both. The helpers sign in as a named account and fill in
 * defaults, so a case states only what differs. Requests 3001 and 3002 and file 4001 come from the
 * demo seed, and the tests depend on those ids.
 */
import { PDFDocument } from '@cantoo/pdf-lib';
import { createCanvas, loadImage } from '@napi-rs/canvas';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { DocDeliveryDetails } from '../../../src/app/document-center/records';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { onePagePdf } from '../../world/pdf';
import { demoTypes } from './demo-documents';
import { pdfUrlOf } from './document-files';
import { pdfOf, requireRequest, worklistOf } from './requests';

// The first test that draws a page loads the PDF packages.
vi.setConfig({ testTimeout: 30_000 });

/**
 * Replaced before each test, so changes that a test makes to accounts, requests or mail end with
 * it. It is unset while the tables of cases are being built.
 */
let platform: RunningPlatform;

beforeEach(async () => {
  platform = await startPlatform();
});

afterEach(() => platform.close());

/**
 * Built once and shared by the tests, so its bytes must stay as they are.
 */
const pdf = onePagePdf('Consent');

interface Upload {
  who?: AccountName;
  /**
   * Each goes out as a.pdf of type application/pdf, whatever its bytes are, so a photo or a Word
   * file can only be told by its content.
   */
  files?: Uint8Array[];
  /**
   * Further form fields, such as the `url` or `fileId` of a file that already lies in a folder.
   */
  fields?: Record<string, string>;
  /**
   * Spread last over the arguments, so it can replace the type, the session or the site.
   */
  args?: object;
  /**
   * Merged into the one entry of the metadata, where by default user 61 is to sign.
   */
  meta?: object;
}

/** By default the nurse sends one PDF to the demo patient. */
async function upload({ who = 'nurse', files = [pdf], fields = {}, args, meta }: Upload) {
  const { token } = platform.openSession(who);
  const body = new FormData();
  for (const bytes of files) {
    body.append('file[]', new File([new Uint8Array(bytes)], 'a.pdf', { type: 'application/pdf' }));
  }
  Object.entries(fields).forEach(([name, value]) => body.append(name, value));
  // JSON within JSON: this text becomes a string value inside `argsForGql`, which is turned into
  // JSON once more.
  const metaData = JSON.stringify({ attributes: { data: [{ signatureByUsers: [61], ...meta }] } });
  const common = { id: demoTypes.recipient, text: 'Consent', siteId: '0', sessionId: token };
  // An `args.sessionId` replaces the token here but not in the header, which is how a test sends
  // two sessions that disagree.
  body.append('argsForGql', JSON.stringify({ ...common, metaData, ...args }));
  const path = `/clinic/vorabel/v4/${ApiEndpoints.proofOfDeliveryMultipleUpload}`;
  const headers = { 'Authentication-Token': token };
  const answer = await callServer(platform, 'api', path, { method: 'POST', headers, body });
  // The body is read for refusals too, so these must also answer in JSON, or this throws before a
  // test can look at the status.
  return { status: answer.status, ...((await answer.json()) as DocDeliveryDetails) };
}

/**
 * Uses the form with two slashes before the owner. The number is sent as written, so '001' has to
 * be understood as page 1, and the query must not get in the way.
 */
function page(name: string, number: string, ownerId = 34) {
  const folder = `/clinic/writable/filetransfer/uploads//${ownerId}/document/signatureRequest`;
  return callServer(platform, 'api', `${folder}/images/${number}_${name}.png?17`);
}

/** Stored 200 wide and 100 high, with the camera's note to turn it a quarter. */
function turnedPhoto(): Buffer {
  const jpeg = createCanvas(200, 100).toBuffer('image/jpeg');
  const exif =
    'ffe10022457869660000' + '4d4d002a00000008' + '0001011200030000000100060000' + '00000000';
  // The note has to follow the two bytes that open a JPEG, ahead of the picture's own data.
  return Buffer.concat([jpeg.subarray(0, 2), Buffer.from(exif, 'hex'), jpeg.subarray(2)]);
}

/**
 * Without a user password the result is encrypted but opens for anyone, so the upload takes it.
 * With one it can't be opened, and the upload is refused. The document is loaded afresh, which
 * leaves `pdf` unencrypted.
 */
async function encrypted(userPassword?: string): Promise<Uint8Array> {
  const document = await PDFDocument.load(pdf);
  document.encrypt({ ownerPassword: 'owner', userPassword });
  return document.save();
}

describe('an upload', () => {
  it('becomes a draft whose pages stand as they were picked, photos upright', async () => {
    const { gqlResp } = await upload({ files: [turnedPhoto(), await encrypted()] });
    expect(gqlResp).toMatchObject({ signatureStatus: 'DRAFT', document: { pageCount: 2 } });
    // The draft's display text is also the stored name that its page pictures are fetched by.
    const name = gqlResp?.document.displayText ?? '';

    const sizes = [];
    for (const number of ['001', '002']) {
      const answer = await page(name, number);
      expect(answer.headers.get('cache-control')).toBe('no-store');
      const { width, height } = await loadImage(Buffer.from(await answer.arrayBuffer()));
      sizes.push([width, height]);
    }
    expect(sizes).toEqual([
      [1700, 2200],
      [1700, 3400],
    ]);
    // A page past the end, the right name under another owner, and an unknown name: all three get
    // the same 404.
    const strays = await Promise.all([page(name, '003'), page(name, '001', 35), page('x', '001')]);
    expect(strays.map(({ status }) => status)).toEqual([404, 404, 404]);

    const { world } = platform;
    // A draft can be opened by its sender, user 34, but is in no worklist of theirs, and user 61,
    // who is to sign, can't reach it yet.
    const draft = requireRequest(world, gqlResp?.id, world.person(34));
    expect(worklistOf(world, draft, world.person(34))).toBeUndefined();
    expect(() => requireRequest(world, draft.id, world.person(61))).toThrow();
  });

  const staffType = { id: demoTypes.delegatedStaff };
  const cardType = { id: demoTypes.noSignature };

  // Each case is a function because the table is built before a platform runs: one case changes an
  // account first, and another waits for encryption. The number in the title tells apart cases
  // that expect the same words. Where two files are sent, one damaged file is enough to refuse the
  // whole upload, and the 20 MB buffer passes the limit only together with the PDF.
  it.each<[string, () => Upload | Promise<Upload>]>([
    ['Word or Excel', () => ({ files: [Buffer.from('504b030400', 'hex')] })],
    ['not a PDF', () => ({ files: [Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>')] })],
    ['damaged', () => ({ files: [pdf, pdf.subarray(0, 60)] })],
    ['damaged', () => ({ files: [Buffer.from('ffd8ff00', 'hex')] })],
    ['password', async () => ({ files: [await encrypted('secret')] })],
    ['10 files', () => ({ files: Array.from({ length: 11 }, () => pdf) })],
    ['20 MB', () => ({ files: [pdf, Buffer.alloc(20 * 1024 * 1024)] })],
    ['no longer in its folder', () => ({ files: [], fields: { url: '/../../etc/passwd' } })],
    [
      'no longer in its folder',
      () => ({
        files: [],
        fields: { url: '/millbrook/consent-to-treatment/Consent to treatment Millbrook.pdf' },
      }),
    ],
    ['This recipient', () => ({ meta: { signatureByUsers: [36] } })],
    ['This recipient', () => ({ meta: { signatureByUsers: [120] } })],
    ['This staff member', () => ({ args: { ...staffType, associateUser: 35 } })],
    ['This patient', () => ({ who: 'partner', args: { ...cardType, associatePatient: 62 } })],
    ['This admission', () => ({ meta: { admissionId: 'adm-62-1' } })],
    [
      'no link can be sent',
      () => {
        platform.account('patient').optedOutOf = ['email', 'sms'];
        return { meta: { enableApplessWorkflow: true } };
      },
    ],
  ])('is refused with "%s" (case %#)', async (words, make) => {
    // Counted before the upload, to show that a refusal leaves no draft behind.
    const before = platform.world.signatureRequests.length;
    expect((await upload(await make())).msg).toContain(words);
    expect(platform.world.signatureRequests).toHaveLength(before);
  });

  it('is refused from a patient, and with the session of another', async () => {
    expect((await upload({ who: 'patient' })).status).toBe(403);
    expect((await upload({ args: { sessionId: 'other' } })).status).toBe(401);
  });

  it('without signature goes at once to who gets a copy', async () => {
    const args = { ...cardType, associatePatient: 61 };
    // The list of mails below must match in length too, so a second mail would fail the test.
    await upload({ args, meta: { completedDocumentRecipients: '152' } });
    expect(platform.world.mailbox.sent).toMatchObject([
      { to: 'paulo.santos@mail.test', subject: 'Consent' },
    ]);
  });

  it.each<Record<string, string>>([
    { url: '/consent-to-treatment/Consent to treatment.pdf' },
    { fileId: '4001' },
  ])('takes a file of a folder by %j, for a contact of the patient', async (fields) => {
    // The empty list keeps the default PDF out, leaving the folder's file as the only source.
    // Signer 151 is a contact, so the draft is about patient 61 and takes site 7, although the
    // file itself belongs to the whole clinic.
    const { gqlResp } = await upload({ files: [], fields, meta: { signatureByUsers: [151] } });
    expect(gqlResp).toMatchObject({ caregiverAssociatePatient: 61, siteId: 7 });
  });
});

describe('a copy into the filing center', () => {
  // The request is looked up as the nurse whoever copies, so that a user who may not read it can
  // still send its URL.
  async function copy(who: AccountName, requestId: number, folder: string) {
    const { world } = platform;
    const request = requireRequest(world, requestId, world.person(34));
    const query = `mutation { copyToFilingCenterAfterSignature(sessionId: "", params: {
      fileName: "${pdfUrlOf(world, request)}", targetFileName: "Copy.pdf", ownerId: 34,
      exchangeData: "{}", folder: { type: "outgoing", folderName: "${folder}" } }) { name } }`;
    await callServer(platform, 'middleware', '/sync/graphql', {
      method: 'POST',
      headers: { authorizationtoken: platform.openSession(who).token },
      body: JSON.stringify({ query }),
    });
    const filed = world.folderFiles.find(({ name }) => name === 'Copy.pdf');
    // Compares the stored file itself, not just the name, so a copy of the wrong document fails as
    // well. A refused copy leaves nothing to find, and the result is false.
    return world.files.get(filed?.storedName) === pdfOf(world, request);
  }

  // Both the type's own folder and that of a site mapping are accepted. Request 3001 is still
  // unsigned, and '../elsewhere' is named by neither the type nor a mapping.
  it.each<[AccountName, number, string, boolean]>([
    ['nurse', 3002, 'eastgate/signed', true],
    ['caregiver', 3002, 'signed', true],
    ['scheduler', 3002, 'signed', false],
    ['nurse', 3001, 'signed', false],
    ['nurse', 3002, '../elsewhere', false],
  ])('by the %s, of %i into %s: %s', async (who, id, folder, isMade) => {
    expect(await copy(who, id, folder)).toBe(isMade);
  });
});
