/*
 * Fills a world with the demo clinic's documents: its request types, a blank form of each in the
 * filing folders, the folder mappings of the sites, and three requests in different states. One
 * table, keyed by type id, supplies both the settings of a type and the text printed on its form.
 * Each form is drawn as a PDF and put in the world's file store, and folder files and requests
 * refer to it by the stored name that comes back. Seeding starts from empty lists and does types
 * before requests. Further requests can be made afterwards with the same helper that the seed
 * uses.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { SavedField, SignatureRequestType } from '../../../src/app/document-center/records';
import { daysAgo } from '../../world/clock';
import { workdaysAgo } from '../../world/demo-time';
import { textPdf, type PdfLine } from '../../world/pdf';
import { demoAccounts, type Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { addFolderFile } from './folders';
import { addRequestType, savedField } from './request-types';
import { addSignatureRequest, type SignatureRequest } from './requests';

/** The demo clinic's request types, by who signs. Each has its entry in `types` below. */
export const demoTypes = {
  recipient: 31,
  patientOnDevice: 32,
  senderAndRecipient: 33,
  delegatedStaff: 34,
  delegatedStaffAndRecipient: 35,
  approver: 36,
  checkboxGroups: 37,
  noSignature: 38,
  patientAndRecipient: 39,
  partner: 41,
} as const;

/**
 * The union of the id numbers themselves. Because `types` is a Record over it, an id added to
 * `demoTypes` without an entry there does not compile.
 */
type DemoTypeId = (typeof demoTypes)[keyof typeof demoTypes];

/** Nurses, pharmacists and physicians. */
const clinicalRoles = '2,5,6';

const prefilled = (id: number, textFieldActAs: string, line: number): SavedField =>
  savedField({
    id,
    paletteType: 'Text',
    textFieldActAs,
    textPlaceholder: ['Patient', 'Date of birth', 'Record number'][line],
    fieldorder: id,
    horizontalSpaceLeft: 480,
    verticalSpaceTop: 405 + line * 72,
    signaturePaletteWidth: 600,
    signaturePaletteHeight: 56,
  });

/** A form of the clinic that is sent to be signed, with its text, a paragraph a line. */
interface DemoType {
  /**
   * Only the name is required. Whatever else is set goes to `addRequestType` together with the id.
   */
  type: Partial<SignatureRequestType> & Pick<SignatureRequestType, 'name'>;
  /**
   * Rows start at 280 and stand 40 apart, so a ninth lands at 600. A tenth would fall on 640,
   * where the electronic signature is printed.
   */
  wording: string[];
}

/**
 * Spread last into a type, so it wins over the same settings written above it.
 */
const withoutRecipient = { allowRecipientRoles: false, allowAssociatePatient: true };
/**
 * Two types point to this one object. The clone in `seedTypes` keeps a change to one type's stamps
 * from reaching the other.
 */
const stamps = { sender: true, recipient: true, patient: true, associate: 4 };

/**
 * One table serves every world made in the process, so treat it as read-only: `storeForm` just
 * reads the wording, and `seedTypes` clones the settings before it hands them on.
 */
const types: Record<DemoTypeId, DemoType> = {
  [demoTypes.recipient]: {
    type: {
      name: 'Consent to treatment',
      sendCompletedDocument: true,
    },
    wording: [
      'I agree to receive infusion therapy at home, as my physician has ordered it.',
      'Its benefits, its risks and the other choices that I have were explained to me.',
      'I may withdraw this consent at any time by telling my nurse.',
    ],
  },
  [demoTypes.patientOnDevice]: {
    type: {
      obtainSignature: true,
      name: 'Delivery receipt',
      fileNameFormatText: '{tagName} {date}',
      allowFileNameEditing: false,
      ...withoutRecipient,
    },
    wording: [
      'I received 14 bags of vancomycin 1 g, 28 saline flushes and 2 dressing kits.',
      'The packages were sealed and the cold pack was still cold.',
    ],
  },
  [demoTypes.senderAndRecipient]: {
    type: {
      name: 'Plan of treatment',
      allowPersonalSignature: true,
      maxSignatoriesAllowed: 2,
      notifyOnSubmitSignatureUsers: '36',
      dateWithSign: stamps,
      signaturePalette: [
        prefilled(1, 'flname', 0),
        prefilled(2, 'dob', 1),
        prefilled(3, 'mrn', 2),
        savedField({ id: 4, fieldorder: 4 }),
        savedField({ id: 5, fieldorder: 5, fieldForUser: 'self', horizontalSpaceLeft: 920 }),
      ],
    },
    wording: [
      'Therapy: vancomycin 1 g by vein every 12 hours, for six weeks.',
      'A nurse visits once a week to change the dressing and draw blood.',
      'Call us at once about a fever, a rash, or redness where the line enters the skin.',
    ],
  },
  [demoTypes.delegatedStaff]: {
    type: {
      name: 'Medication review',
      allowRecipientRoles: false,
      allowAssociateRoles: true,
      signatureByRoles: clinicalRoles,
      dateWithSign: stamps,
    },
    wording: [
      'I compared the medication list with the current orders.',
      'Allergies, doses and interactions were checked, and changes reported to the physician.',
    ],
  },
  [demoTypes.delegatedStaffAndRecipient]: {
    type: {
      name: 'Pump training record',
      allowAssociateRoles: true,
      associateUserSignatureByRoles: clinicalRoles,
      maxSignatoriesAllowed: 2,
    },
    wording: [
      'The patient was shown how to start and stop the pump and how to answer its alarms.',
      'The patient changed a bag and flushed the line without help.',
    ],
  },
  [demoTypes.approver]: {
    type: {
      name: 'Financial agreement',
      allowPendingApproveSignature: true,
      maxSignatoriesAllowed: 2,
    },
    wording: [
      'I ask that my insurer pay the clinic directly for the care that I receive.',
      'I will pay the deductibles and copayments that my plan leaves to me.',
    ],
  },
  [demoTypes.checkboxGroups]: {
    type: {
      name: 'Home safety checklist',
      checkBoxGroupAllowed: true,
      checkBoxGroupAreMandatory: 1,
      checkBoxAreMandatory: 2,
      textBoxAreMandatory: 2,
    },
    wording: [
      'Is there a refrigerator that can hold the medication?',
      'Is there a clean surface on which to prepare it?',
      'Can somebody be reached by phone at all hours?',
    ],
  },
  [demoTypes.noSignature]: {
    type: {
      name: 'Insurance card',
      fileNameFormatText: '{tagName} - {documentName}',
      sendDocumentWithoutSignature: true,
      notifyOnSubmitSignatureRoles: '4',
      ...withoutRecipient,
    },
    wording: ['Copy of the card, front and back, as shown at admission.'],
  },
  [demoTypes.patientAndRecipient]: {
    type: {
      obtainSignature: true,
      name: 'Release of information',
      allowAssociatePatient: true,
      signatureByRoles: '3,6',
      sendCompletedDocument: true,
    },
    wording: [
      'The clinic may share my treatment records with the physicians who care for me.',
      'This release ends one year after the day on which it is signed.',
    ],
  },
  [demoTypes.partner]: {
    type: {
      obtainSignature: true,
      name: 'Physician order',
      fileNameFormatText: '{documentName} {date}',
      ...withoutRecipient,
    },
    wording: [
      'Begin home infusion of vancomycin 1 g every 12 hours through the PICC line.',
      'Weekly blood count and creatinine, with the results sent to the ordering physician.',
    ],
  },
};

/** Stores the clinic's form of a type, blank or filled in, and gives its stored name. */
function storeForm(
  world: World,
  typeId: DemoTypeId,
  title: string,
  { patient, signer }: { patient?: Person; signer?: Person } = {},
): string {
  // Drawn twice at the same height, on the left for the patient's side and from 330 for the
  // clinic's.
  const rule = '_'.repeat(32);
  // In the order of the three labels below, since both are placed by index: the record number is
  // index 2 and lands at 160 + 2 * 26 = 212, beside its label. A missing value becomes an empty
  // text and keeps its row. A blank form has no facts at all.
  const facts = patient ? [displayName(patient), patient.dateOfBirth, patient.mrn] : [];
  // The signer's line at 640 sits just above the left rule at 646, so a signed form reads as
  // signed on the patient's side, also when a relative signed it.
  const lines: PdfLine[] = [
    { text: world.tenant.name, top: 64 },
    { text: title, top: 104, size: 22 },
    ...['Patient:', 'Date of birth:', 'Record number:'].map((text, line) => ({
      text,
      top: 160 + line * 26,
    })),
    ...facts.map((text = '', line) => ({ text, top: 160 + line * 26, left: 176 })),
    ...(signer ? [{ text: `Signed electronically by ${displayName(signer)}`, top: 640 }] : []),
    ...types[typeId].wording.map((text, line) => ({ text, top: 280 + line * 40 })),
    { text: rule, top: 646 },
    { text: rule, top: 646, left: 330 },
    { text: 'Patient or representative', top: 662, size: 9 },
    { text: 'For the clinic', top: 662, left: 330, size: 9 },
  ];
  // The title becomes the file's name, but callers get the stored name, which is what folder files
  // and requests keep. The nurse owns the stored file even when somebody else sends the request.
  return world.files.put({
    fileName: `${title}.pdf`,
    contentType: AppConstants.defaultDocumentMimeType,
    content: textPdf([lines]),
    ownerId: demoAccounts.nurse,
  }).name;
}

/** Each type has a folder of the whole clinic and one at each site, with its blank form. */
function seedTypes(world: World): void {
  // Raised before each use, so the first file is 4001, the whole clinic's consent form, which the
  // tests ask for by that id. Each type takes one id and one more per site, so a type put in
  // earlier or a new site shifts the ids after it.
  let fileId = 4000;
  for (const typeId of Object.values(demoTypes)) {
    // A copy, since tests change the types of their own clinic.
    const type = addRequestType(world, { id: typeId, ...structuredClone(types[typeId].type) });
    const { name } = type;
    // Stored once per type. The clinic's folder and those of the sites all lead to this same
    // stored file.
    const storedName = storeForm(world, typeId, name);
    const file = (folder: string, fileName: string, siteId: number) =>
      addFolderFile(world, {
        id: ++fileId,
        folder,
        name: `${fileName}.pdf`,
        storedName,
        typeId,
        siteId,
        addedOn: daysAgo(2),
      });
    const isOfPartner = typeId === demoTypes.partner;
    // Set before the first call of `file`, which uses it as the folder. The partner's type goes
    // under the id of the partner's system instead of its own name.
    type.toFilingCenter = isOfPartner ? world.partnerSystem.externalId : folderName(name);
    file(type.toFilingCenter, name, 0);
    for (const site of world.sites) {
      // For example 'millbrook/consent-to-treatment' for the consent form at Millbrook.
      const folder = `${folderName(site.name)}/${folderName(name)}`;
      // The folder for finished copies: a type whose own is 'signed' gets 'eastgate/signed' at
      // Eastgate. Filing compares this string exactly, so its form matters.
      const fromFilingCenter = `${folderName(site.name)}/${type.fromFilingCenter}`;
      world.folderMappings.push({ typeId, siteId: site.id, folder, fromFilingCenter });
      file(folder, `${name} ${site.name}`, site.id);
    }
  }
}

/**
 * 'Plan of treatment' becomes 'plan-of-treatment'. Only case and spaces change, so a slash in a
 * name would open another folder level.
 */
function folderName(name: string): string {
  return name.toLowerCase().replaceAll(' ', '-');
}

export interface DemoRequest {
  /**
   * Also printed as the form's title and used for its file name. It may differ from the type's
   * name, as 'Consent to home infusion' does.
   */
  name: string;
  typeId: DemoTypeId;
  from: number;
  to: number;
  /** The patient, where that is not the recipient. */
  about?: number;
  /** In days. */
  age: number;
  /**
   * Left out, the request stays open with one field for the recipient. An archived request is
   * signed as well, and then archived by both sender and recipient.
   */
  state?: 'signed' | 'archived';
}

/** One of the clinic's forms, made out for a patient, with one signature of its recipient. */
export function addDemoRequest(
  world: World,
  { name, typeId, from, to, about, age, state }: DemoRequest,
  fields: Partial<SignatureRequest> = {},
): SignatureRequest {
  const [recipient, patient] = [world.person(to), world.person(about ?? to)];
  // Decides how `about` is recorded: a recipient who has the patient among their `patientIds` acts
  // for them, while for others the patient is simply named on the request.
  const isRelative = recipient.patientIds?.includes(patient.id);
  // A fifth of a workday after it was sent: age 4 is signed 3.8 workdays ago. Keep the age at 0.2
  // or more, or the figure turns negative.
  const signedOn = workdaysAgo(age - 0.2);
  // `fields` is spread last, so a caller can replace any value worked out here, such as the id or
  // the site. An open request still draws an id from the world for its default field, even if the
  // caller then replaces the list.
  return addSignatureRequest(world, {
    name,
    typeId,
    siteId: patient.siteIds[0],
    ownerId: from,
    recipientId: to,
    originalFile: storeForm(world, typeId, name, { patient, signer: state && recipient }),
    createdOn: workdaysAgo(age),
    ...(about && (isRelative ? { actsForPatientId: about } : { patientId: about })),
    ...(state
      ? { status: 'SIGNED', signedOn, readBy: [from, to] }
      : { fields: [{ ...savedField({ id: world.nextId() }), fieldForUser: to }] }),
    ...(state === 'archived' && { archivedBy: [from, to], archivedOn: signedOn }),
    ...fields,
  });
}

/**
 * The ids are fixed so that tests can name a request: 3001 is open, 3002 signed and 3003 archived.
 */
function seedRequests(world: World): void {
  const { nurse: from, patient, caregiver } = demoAccounts;
  const { recipient: consent, senderAndRecipient: plan, patientOnDevice: receipt } = demoTypes;
  addDemoRequest(
    world,
    { name: 'Consent to home infusion', typeId: consent, from, to: patient, age: 1 },
    { id: 3001, fields: [{ ...savedField({ id: 3101 }), fieldForUser: patient }] },
  );
  // Site 7 replaces the first site of patient 62, which `addDemoRequest` would have taken.
  addDemoRequest(
    world,
    {
      name: 'Plan of treatment',
      typeId: plan,
      from,
      to: caregiver,
      about: 62,
      age: 4,
      state: 'signed',
    },
    { id: 3002, siteId: 7, completedDocumentRecipients: [62] },
  );
  addDemoRequest(
    world,
    { name: 'Delivery receipt', typeId: receipt, from, to: patient, age: 13, state: 'archived' },
    { id: 3003 },
  );
}

/**
 * Needs a world that already has its tenant, people, sites, partner system and file store. It puts
 * new arrays in place of the old ones, so a list that was picked up before this call is no longer
 * the world's.
 */
export function seedDocuments(world: World): void {
  world.requestTypes = [];
  world.folderFiles = [];
  world.folderMappings = [];
  world.signatureRequests = [];
  seedTypes(world);
  seedRequests(world);
}
