/*
 * Checks the creation arguments from end to end: the chosen people go through the real prefill,
 * the result is described as JSON, and the parsed text is compared. The cases vary who receives
 * the document, who acts for whom, and where the file comes from. One patient, Maria with id 61,
 * serves most of them, so an id in an expectation tells which person was taken.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { UserData } from '../../core/state/user-data';
import type { PickedFile } from '../files/file-rules';
import type { ChosenPerson, RequestChoices, SignatureRequestType } from '../records';
import { argsForGql, withChannel, type Description } from './meta-data';
import { setPatientPrePopulatedData } from './prefill';

const type = {
  id: 31,
  allowRecipientRoles: true,
  allowAssociatePatient: true,
} as SignatureRequestType;
const picked = (name: string, mime: string) => ({ name, type: mime }) as PickedFile;

/**
 * Builds the description as a page would, with alternate contacts switched on. The second argument
 * is spread last and so replaces any default, such as the document or the workflow.
 */
function sent(people: Partial<RequestChoices>, more: Partial<Description> = {}) {
  const args = JSON.parse(
    argsForGql({
      ...setPatientPrePopulatedData(people, true),
      patient: people.patient,
      sender: {
        userId: 34,
        authenticationToken: 't',
        userCmisId: 1,
        tenantCmisId: 2,
        tenantId: 5,
        tenantName: 'L',
      } as unknown as UserData,
      type,
      document: { source: 'gallery', files: [picked('a.pdf', 'application/pdf')] },
      text: 'Consent',
      siteIds: [],
      completedDocumentRecipients: '',
      hasDocumentManagement: false,
      patientsWorkflow: AppConstants.workflowAlternateContact,
      ...more,
    }),
  );
  // The metadata is JSON text inside the JSON arguments, so it needs a second parse.
  return { args, meta: JSON.parse(args.metaData).attributes.data[0] };
}

const maria: ChosenPerson = {
  id: 61,
  userId: '61',
  role: 3,
  firstName: 'Maria',
  dateOfBirth: '1950-03-07',
  userName: 'maria@mail.test',
  patientIdentity: { IdentityValue: 'MR-1061' },
};
const daughter = { id: 151, cmisid: '9', username: 'ana@mail.test', relation: 'Daughter' };
const viaDaughter = { ...maria, alternateContacts: [daughter], alternate: daughter };

describe('the description of a new request', () => {
  it('names a patient who is the recipient, and prefills from her', () => {
    const { args, meta } = sent({ recipient: maria });
    expect(args).toMatchObject({ id: 31, associatePatient: 0, associateUser: 0, siteId: '0' });
    // An undefined admission id is dropped by JSON.stringify, so the key is absent and not null.
    expect(meta).not.toHaveProperty('admissionId');
    expect(meta).toMatchObject({
      signatureByUsers: [61],
      signatureByAssociateCareGiverUsers: [],
      signatureByRoles: [],
      isRecipientPatient: true,
      prepopulationInformation: {
        patientMrn: 'MR-1061',
        patient: { dateOfBirth: '03/07/1950', email: 'maria@mail.test' },
      },
    });
  });

  // The patient's id is the number 61 when it comes from the recipient's prefill, which converts
  // it, but the string '61' when an associated patient is given, since that path passes userId on
  // as it is.
  it.each([
    ['alone', undefined, 61],
    ['with an associated patient', { userid: '61', dob: '1950-03-07' }, '61'],
  ])("puts a chosen contact in the patient's place: %s", (_, patient, actsFor) => {
    // The clone keeps the shared constant out of reach, so a prefill that changed its input would
    // show in the last comparison.
    const people = { recipient: structuredClone(viaDaughter), patient };
    const { meta } = sent(people);
    expect(meta).toMatchObject({
      signatureByUsers: [151],
      assignedPatients: [151],
      signatureByAssociateCareGiverUsers: [actsFor],
      isRecipientPatient: false,
      prepopulationInformation: {
        patient: { id: 151, altPatientDob: '03/07/1950', userName: 'ana@mail.test' },
      },
    });
    // A second try starts from the same people.
    expect(people.recipient).toEqual(viaDaughter);
  });

  const reach = { userName: 'maria@mail.test', mobile: '5550161', gender: 'Female' };
  // The chosen patient's record has no address. It is filled in only from a person with the same
  // id: the recipient, or the one in the recipient's careGiver field. The physician has id 41, so
  // the physician's own address must not be taken for Maria's.
  it.each([
    ['herself', { ...maria, ...reach }, 'maria@mail.test'],
    [
      'her caregiver',
      { id: 71, userId: 71, careGiver: { userId: 61, ...reach } },
      'maria@mail.test',
    ],
    ['her physician', { id: 41, userId: 41, ...reach }, ''],
  ])('knows how to reach the associated patient from %s', (_, recipient, email) => {
    const { meta } = sent({ recipient, patient: { userid: '61', firstname: 'Maria' } });
    expect(meta.prepopulationInformation.patient).toMatchObject(
      email ? { email, mobile: '5550161', gender: 'Female' } : { email },
    );
  });

  it('prefills from the caregiver of a recipient who has one', () => {
    // The birth date stands only in dob, which is read when dateOfBirth is missing.
    const careGiver = { userId: 71, firstName: 'Tom', dob: '1980-01-02' };
    const { meta } = sent(
      { recipient: { ...maria, careGiver } },
      { patientsWorkflow: 'caregiver' },
    );
    expect(meta.signatureByAssociateCareGiverUsers).toEqual([71]);
    expect(meta.prepopulationInformation.patient).toMatchObject({
      firstName: 'Tom',
      dateOfBirth: '01/02/1980',
    });
  });

  it('takes the name from the first picked file and the type from the last', () => {
    // The name has two dots: the original name ends at the first, giving "scan", and the format
    // starts after the last, giving "png".
    const files = [picked('scan.v2.png', 'image/png'), picked('b.pdf', 'application/pdf')];
    // The number from the newly created details wins over the older one on the record.
    const patient = { userid: '62', IdentityValue: 'old', createdPatientDetails: { mrn: 'new' } };
    const { args, meta } = sent(
      { patient },
      { document: { source: 'gallery', files }, siteIds: [7, 9] },
    );
    expect(args).toMatchObject({
      siteId: '7,9',
      associatePatient: 62,
      data: { patient: { id: 62 } },
    });
    expect(meta).toMatchObject({
      fileName: '',
      documentOrginalName: 'scan',
      documentFormat: 'png',
      documentMimeType: 'application/pdf',
      signatureByUsers: [],
      prepopulationInformation: { patientMrn: 'new' },
    });
  });

  // The first name has an underscore, so what follows its last hyphen counts. The second has none
  // and gives the number 0, not a string.
  it.each([
    ['order_smith-a-4711.pdf', '4711'],
    ['order-4711.pdf', 0],
  ])('finds in the folder file %s the reference %j', (name, documentReferanceId) => {
    const file = { name, type: 'application/pdf', fileType: 'pdf', path: '/x' };
    expect(sent({}, { document: { source: 'file', file } }).meta).toMatchObject({
      fileName: name,
      isFileFromGallery: false,
      documentReferanceId,
    });
  });

  // The channel alone decides whether links are on, while the devices follow the type's own
  // setting, as the second and third rows show from both sides.
  it.each([
    [true, 'magiclink', true, 'both'],
    [false, 'magiclink', true, ''],
    [true, 'mobileapp', false, 'both'],
  ])('a type with links %s, sent by %s', (own, channel, enableApplessWorkflow, applessDevices) => {
    expect(withChannel({ ...type, enableApplessWorkflow: own }, channel)).toMatchObject({
      enableApplessWorkflow,
      applessDevices,
    });
  });
});
