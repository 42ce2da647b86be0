/*
 * Takes an upload from staff and makes a request of it: it checks the description, settles the
 * people and the site, joins the files into one PDF, stores that and adds the request. An
 * `UploadProblem` comes back as `msg` in an ordinary answer, while a `Refusal` or any other error
 * is passed on. The world is changed only after the checks and the joining have succeeded, so an
 * upload stopped by them leaves no file or request behind. Types sent without a signature start as
 * signed and are mailed at once; the others start as drafts.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import type {
  DocDeliveryDetails,
  FieldSizes,
  SignatureRequestType,
} from '../../../src/app/document-center/records';
import { fieldsOf, idsIn, numbersOf, textOf } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { channelOf } from '../../world/mailbox';
import { nameFor } from '../../world/names';
import { isInPatientGroup, readablePatient } from '../../world/patient-access';
import { actsFor, isRetired, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { incomingFilesOf, pathOf } from './folders';
import { joinFiles, UploadProblem, type SourceFile } from './join-files';
import { requestRecord } from './request-record';
import { addSignatureRequest, type SignatureRequest } from './requests';
import { mailCopies, mailRequestLink } from './request-links';

type Fields = Record<string, unknown>;

/**
 * The same sizes go with each created request, whatever its type.
 */
const location: FieldSizes = {
  width: 150,
  height: 30,
  signwidth: 150,
  signheight: 30,
  minWidth: 30,
  minHeight: 8,
  maxWidthForText: 600,
  maxHeightForText: 150,
};

export const upload: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.proofOfDeliveryMultipleUpload,
  answer: async (call, { world }): Promise<DocDeliveryDetails> => {
    if (isInPatientGroup(call.user)) throw new Refusal(403, 'Patients cannot send documents.');
    try {
      // The await has to stay inside the try, or a rejected promise would get past the catch
      // below.
      const request = await createRequest(world, call);
      return { gqlResp: requestRecord(world, request, call.user), location };
    } catch (error) {
      if (error instanceof UploadProblem) return { msg: error.message };
      throw error;
    }
  },
};

async function createRequest(world: World, call: SignedInCall): Promise<SignatureRequest> {
  const { user } = call;
  // JSON within JSON: the form field holds a text, and its `metaData` is a text again, so each is
  // parsed on its own.
  const args = parsed(fieldsOf(call.body)['argsForGql']);
  if (args['sessionId'] !== call.session.token) {
    throw new Refusal(401, 'The session of the document is not the session of this request.');
  }
  // `data` may be one object or a list of them. Wrapping and flattening yields the first either
  // way: `{a: 1}` and `[{a: 1}, {b: 2}]` both give `{a: 1}`.
  const [description] = [fieldsOf(parsed(args['metaData'])['attributes'])['data']].flat();
  const meta = fieldsOf(description);
  // Compared strictly, so an id sent as the text "5" doesn't find type 5.
  const type = world.requestTypes.find(({ id }) => id === args['id']);
  if (!type) throw new UploadProblem('There is no such type of document.');
  const name = textOf(args['text']);
  if (!name) throw new UploadProblem('The document has no name.');

  const people = peopleNamed(world, user, type, args, meta);
  const isSentAsLink = meta['enableApplessWorkflow'] === true;
  // Checked before the costly joining. A recipient who gets the request in the app needs no mail
  // channel, so only links are checked.
  if (isSentAsLink && people.recipientId) refuseOutOfReach(world, people.recipientId, user);
  const place = placeOf(world, user, people, args, meta);
  const { pdf, pageCount } = await joinFiles(sourcesOf(world, call));
  // Joining takes a while, and the sender may have left meanwhile. This is asked before the first
  // write, so that nothing is stored for an upload that was given up.
  if (call.hasHungUp()) throw new UploadProblem('The sender has gone back.');
  // An ending in any case is cut before one is added, so `Consent` and `Consent.PDF` both become
  // `Consent.pdf`. The request keeps the name as it was given.
  const file = world.files.put({
    fileName: `${name.replace(/\.pdf$/i, '')}.pdf`,
    contentType: AppConstants.defaultDocumentMimeType,
    content: pdf,
    ownerId: user.id,
  });
  // The people found must override the builder's defaults, even with 0, or a document without a
  // recipient would go to the demo patient. `currentFile` is left out and so starts as the
  // original file.
  const request = addSignatureRequest(world, {
    typeId: type.id,
    name,
    ownerId: user.id,
    ...people,
    ...place,
    originalFile: file.name,
    pageCount,
    ...(type.sendDocumentWithoutSignature
      ? { status: signatureStatus.signatureSignedStatus, signedOn: nowInSeconds() }
      : { status: signatureStatus.signatureDraftStatus }),
    isSentAsLink,
    prepopulation: fieldsOf(meta['prepopulationInformation']),
    externalDocumentId: String(meta['externalDocumentId'] ?? ''),
  });
  // It has no fields to wait for.
  if (type.sendDocumentWithoutSignature) {
    // The request has no fields yet, so `mailCopies` words its mails as plain copies, not signed
    // ones.
    mailRequestLink(world, request);
    mailCopies(world, request);
  }
  return request;
}

function refuseOutOfReach(world: World, recipientId: number, reader: Person): void {
  const recipient = world.person(recipientId);
  if (channelOf(recipient)) return;
  const name = nameFor(world, recipient, reader);
  throw new UploadProblem(`${name} gets no e-mails or text messages, so no link can be sent.`);
}

function parsed(json: unknown): Fields {
  try {
    // A missing value becomes the text `undefined`, which doesn't parse either, so it ends in the
    // same 400.
    return fieldsOf(JSON.parse(String(json)));
  } catch {
    throw new Refusal(400, 'The description of the document is no JSON.');
  }
}

function sourcesOf(world: World, { user, body, files }: SignedInCall): SourceFile[] {
  const { maxFileLength, maxFileSize, maxFileUploadSize } = AppConstants;
  if (files.length > maxFileLength) {
    throw new UploadProblem(`A document can be made of ${maxFileLength} files at most.`);
  }
  // The limit is on the sum of all files, in bytes, and a sum that equals it still passes. The
  // message takes its number from the constant in MB.
  if (files.reduce((sum, { bytes }) => sum + bytes.length, 0) > maxFileUploadSize) {
    throw new UploadProblem(`The files of a document may have ${maxFileSize} MB at most.`);
  }
  // Apps list the newest file first.
  if (files.length) return [...files].reverse();

  // Without uploaded files, the document comes from a folder, named by its path with a leading
  // slash, as in `/to-sign/Scan.pdf`, or by its id as text. Only files that the user may list are
  // searched, so one of another site is reported like one that is gone.
  const { url, fileId } = fieldsOf(body);
  const named = incomingFilesOf(world, user).find(
    (file) => url === `/${pathOf(file)}` || fileId === String(file.id),
  );
  const stored = world.files.get(named?.storedName);
  if (!named || !stored) throw new UploadProblem('The file is no longer in its folder.');
  return [{ name: named.name, bytes: stored.content }];
}

type People = ReturnType<typeof peopleNamed>;

/** Only those whom the type asks for count, whatever else the description names. */
function peopleNamed(
  world: World,
  sender: Person,
  type: SignatureRequestType,
  args: Fields,
  meta: Fields,
) {
  // Takes the first number in `id` and throws for someone unknown, retired or with a `branchId`.
  // An empty or missing `roles` leaves the role unchecked; with '3', only people of role 3 pass.
  const member = (id: unknown, what: string, roles?: string): Person => {
    const person = world.people.find((one) => one.id === numbersOf(id)[0] && !one.branchId);
    const isActive = person && !isRetired(person);
    if (!isActive || (roles && !idsIn(roles).includes(person.roleId))) {
      throw new UploadProblem(`This ${what} can't be chosen for a document of this type.`);
    }
    return person;
  };
  const recipient = type.allowRecipientRoles
    ? member(meta['signatureByUsers'], 'recipient', type.signatureByRoles)
    : undefined;
  // A type that names no roles for the staff member falls back on those of the recipient.
  const staffRoles = type.associateUserSignatureByRoles || type.signatureByRoles;
  const associate = type.allowAssociateRoles
    ? member(args['associateUser'], 'staff member', staffRoles)
    : undefined;
  // The patient is looked up by what the sender may read, not by role as the other two are.
  const patient = type.allowAssociatePatient
    ? readablePatient(world, sender, args['associatePatient'])
    : undefined;
  if (type.allowAssociatePatient && !patient) {
    throw new UploadProblem('This patient is not at one of your sites.');
  }
  // Without a recipient the list is empty and the callback never runs, which is why the `!` holds.
  const caredFor = (recipient?.patientIds ?? []).filter((id) => actsFor(recipient!, { id }));
  // Only some clinics' apps name the patient of a caregiver or contact in a field of its own.
  const filledIn = fieldsOf(fieldsOf(meta['prepopulationInformation'])['patient']);
  // These ids only choose among the patients the recipient acts for; they can't add one.
  const meant = [
    patient?.id,
    ...numbersOf(meta['signatureByAssociateCareGiverUsers']),
    ...numbersOf([filledIn['altPatientid'], fieldsOf(filledIn['careGiver'])['userId']]),
  ];
  // With `caredFor` [4, 9], naming 9 gives 9, and naming none of them gives 4; an empty `caredFor`
  // gives 0. Recipients of the completed document may have any role, but one id that `member`
  // refuses stops the whole upload.
  return {
    recipientId: recipient?.id ?? 0,
    associateId: associate?.id ?? 0,
    patientId: patient?.id ?? 0,
    actsForPatientId: caredFor.find((id) => meant.includes(id)) ?? caredFor[0] ?? 0,
    completedDocumentRecipients: idsIn(String(meta['completedDocumentRecipients'] ?? '')).map(
      (id) => member(id, 'recipient of the completed document').id,
    ),
  };
}

/** The site is the admission's, else the first of those chosen that the people are at. */
function placeOf(world: World, sender: Person, people: People, args: Fields, meta: Fields) {
  const { patientId, actsForPatientId, recipientId, associateId } = people;
  // The chain uses `||` because 0 means nobody. The patients come first, and the sender counts
  // only when no one else is named.
  const aboutId = patientId || actsForPatientId || recipientId || associateId || sender.id;
  if (meta['admissionId']) {
    const admission = world.admissions.find(({ id }) => id === meta['admissionId']);
    // An unknown admission fails here too, since undefined equals no id.
    if (admission?.patientId !== aboutId) {
      throw new UploadProblem('This admission is not one of the patient.');
    }
    return { siteId: admission.siteId, admissionId: admission.id };
  }
  const chosen = idsIn(String(args['siteId']));
  // Choosing no site means all of the sender's sites.
  const ofSender = sender.siteIds.filter((id) => !chosen.length || chosen.includes(id));
  // The sender's order decides. With sender sites [1, 2, 3] and 2 and 3 chosen, a patient at 3
  // gives 3, and one only at 1 gives 2. If just site 8 is chosen, nothing is left and the sender's
  // first site, 1, is used.
  const shared = ofSender.find((id) => world.person(aboutId).siteIds.includes(id));
  return { siteId: shared ?? ofSender[0] ?? sender.siteIds[0], admissionId: '' };
}
