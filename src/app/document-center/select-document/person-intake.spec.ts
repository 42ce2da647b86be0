/*
 * Runs the person intake against the real store of chosen people, with the draft, the site lookup
 * and the texts replaced by stubs. The tests feed in results as the choosers or the filing center
 * would hand them over, then read back who is kept, which fields are locked, which sites are
 * selected and how the request is sent. Site lookups stay open until a test answers them, so late
 * answers can be played through.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { TextService } from '../../core/ui/text-service';
import type { SignatureRequestType } from '../records';
import { ChosenPeople } from './chosen-people';
import { PersonIntake } from './person-intake';
import { RequestDraft } from './request-draft';

/**
 * Call it once per test, before anything is injected. The settings are spread last and so override
 * the draft's defaults, for example to turn on several admissions.
 */
function open(documentType: Partial<SignatureRequestType>, settings: Partial<RequestDraft> = {}) {
  const siteAnswers: Subject<unknown>[] = [];
  // push returns the new length, so length minus one is the Subject just added. The first lookup
  // is siteAnswers[0], the second siteAnswers[1].
  const siteDetails = () => siteAnswers[siteAnswers.push(new Subject()) - 1];
  const draft = { hasType: true, enableMultiSite: true, documentType, ...settings };
  TestBed.configureTestingModule({
    providers: [
      ChosenPeople,
      PersonIntake,
      { provide: RequestDraft, useValue: draft },
      { provide: GraphqlService, useValue: { siteDetails } },
      { provide: ActivityService, useValue: {} },
      { provide: TextService, useValue: { translate: () => 'MRN' } },
    ],
  });
  return {
    people: TestBed.inject(ChosenPeople),
    intake: TestBed.inject(PersonIntake),
    siteAnswers,
  };
}

const everybody = {
  allowRecipientRoles: true,
  allowAssociateRoles: true,
  allowAssociatePatient: true,
};
/**
 * The id is spelled userid here and id for the nurse; userIdOf accepts both, as well as userId.
 */
const maria = { userid: 61, siteId: 7, displayText: 'Maria' };
const george = { userid: 62, siteId: 9, displayText: 'George' };
const nurse = { id: 37, displayName: 'Nina' };

describe('the people of a new request', () => {
  // Each row gives the second patient, the sites that come with that pick, and who must remain.
  // Going from Maria to George drops recipient 151 but keeps the nurse, while Maria again with
  // sites 7 and 9 drops both.
  it.each([
    ['another patient', george, [7], ['associate']],
    ['the same patient', maria, [7], ['recipient', 'associate']],
    ['the same patient of several sites', maria, [7, 9], []],
  ])('choosing %s keeps only who still fits', (_, patient, selectedSites, kept) => {
    const { people, intake } = open(everybody);
    intake.takeFromChooser('patient', { data: maria });
    intake.takeFromChooser('recipient', { data: { id: 151 } });
    intake.takeFromChooser('associate', { data: nurse });
    intake.takeFromChooser('patient', { data: patient, selectedSites });
    expect((['recipient', 'associate'] as const).filter((kind) => people.data()[kind])).toEqual(
      kept,
    );
  });

  it('keeps the recipient locked until the patient and the admission are known', () => {
    const { people, intake } = open(everybody, { isMultiAdmissions: true });
    people.lockBeforeSource({ locksRecipient: true });
    // An admission stored before any patient must not be taken for Maria's, so picking her has to
    // clear it.
    people.chooseAdmission({ admissionId: 'of-somebody-else' });
    intake.takeFromChooser('patient', { data: maria });
    expect([people.locked().recipient, people.admissionId()]).toEqual([
      'MESSAGES.ADMISSION_FIRST',
      undefined,
    ]);

    // Opens the field as choosing an admission does. With the patient known, the next
    // lockBeforeSource must leave it open, which an empty text stands for.
    people.lock({ disableRecipientField: false });
    people.lockBeforeSource({ locksRecipient: true });
    expect(people.locked().recipient).toBe('');
  });

  it('keeps a recipient only for a patient whose recipient they can be', () => {
    const { people, intake } = open(everybody);
    // Forgets the patient first, so that each case starts without a former one and only the match
    // between recipient and new patient counts.
    const recipientFor = (recipient: object) => {
      people.forget('patient');
      intake.takeFromChooser('recipient', { data: recipient });
      intake.takeFromChooser('patient', { data: maria });
      return people.data().recipient;
    };
    // George is a patient himself and his id 62 is not Maria's 61, so he cannot receive for her.
    expect(recipientFor({ ...george, role: 3 })).toBeUndefined();
    expect(recipientFor({ ...maria, role: 3 })).toBeDefined();
    // The recipient's own id 71 does not match, but careGiver names patient 61, so they act for
    // Maria.
    expect(recipientFor({ userId: 71, role: 3, careGiver: { userId: 61 } })).toBeDefined();
    // Role 2 is not the patient role, and staff fit any patient.
    expect(recipientFor({ userId: 42, role: 2 })).toBeDefined();
  });

  it('takes only the site from a person whom the type does not ask for', () => {
    const { people, intake } = open({}, { enableApplessMode: true });
    // The type asks for nobody, so the intake stops after taking site 7. The virtual account would
    // call for a link, yet no channel is shown without a recipient.
    intake.takeFromChooser('recipient', { data: { ...maria, isVirtual: true }, selectedSite: [7] });
    expect(people.data().recipient).toBeUndefined();
    expect([people.selectedSite, people.showsChannel()]).toEqual([[7], false]);
  });

  it('takes staff whom the filing center asked for as the delegated staff', () => {
    const { people, intake } = open({ allowAssociateRoles: true });
    // Without recipient roles the signer is stored as the associate. Index -1 means that no
    // alternate contact was picked.
    intake.takeFromFilingCenter(nurse, -1);
    expect(people.data()).toMatchObject({ associate: { id: 37 }, recipient: undefined });
  });

  it('opens the recipient after a pick that was given up for the filing center', () => {
    const { people, intake } = open(everybody);
    people.lockBeforeSource({ locksRecipient: true });
    // The lock set before the source was chosen would otherwise stay for good, as the patient can
    // no longer be picked.
    intake.takeFromFilingCenter(maria);
    expect(people.locked()).toMatchObject({
      patient: 'MESSAGES.FILE_DECIDES',
      recipient: '',
    });
  });

  it.each<[string, (intake: PersonIntake) => void]>([
    ['the list of patients', (intake) => intake.takeFromChooser('patient', { data: george })],
    ['the filing center', (intake) => intake.takeFromFilingCenter(george)],
  ])("asks anew for the filing center's admission when %s brings another patient", (_, replace) => {
    const { people, intake } = open(everybody, { isMultiAdmissions: true });
    const admission = () => [people.admissionId(), people.locked().admission];
    intake.takeFromFilingCenter(maria, -1, { admissionId: 'of-maria' });
    expect(admission()).toEqual(['of-maria', 'MESSAGES.FILE_DECIDES']);
    // Neither way of replacing Maria brings an admission, so hers must go, and its lock with it.
    replace(intake);
    expect(admission()).toEqual([undefined, '']);
  });

  it("does not keep the former patient's site for one from the add-patient screen", () => {
    const { people, intake } = open(everybody);
    intake.takeFromChooser('patient', { data: maria, selectedSite: [7] });
    // This result carries no site, so site 7 would remain if the intake did not empty the
    // selection first.
    intake.takeFromChooser('patient', { recipient: george });
    expect(people.selectedSite).toEqual([]);
  });

  it('knows the site of a patient whom the add-patient screen has found', () => {
    const { people, intake } = open(everybody);
    // The first id of the list becomes the patient's site, as a number: '9,7' gives 9.
    intake.takeFromChooser('patient', { recipient: { userid: 62, siteIds: '9,7' } });
    expect(people.data().patient?.siteId).toBe(9);
  });

  it('offers only the link for a contact without a password, and leaves the listed row alone', () => {
    const { people, intake } = open({ allowRecipientRoles: true }, { enableApplessMode: true });
    // Frozen, so that writing to the listed row instead of a copy would throw.
    const row = Object.freeze({
      id: 61,
      isVirtual: false,
      alternateContacts: [{ id: 152, password: false }],
    });
    const channels = () => [people.interactionMethod(), people.interactionMethodValues().length];
    intake.takeFromChooser('recipient', { data: row, alternateIndex: 0 });
    expect(channels()).toEqual(['magiclink', 1]);
    // With index -1 no contact stands in, so the row's own isVirtual counts again and both
    // channels are offered.
    intake.takeFromChooser('recipient', { data: row, alternateIndex: -1 });
    expect(channels()).toEqual(['mobileapp', 2]);
    expect(people.data().recipient?.alternate).toBeUndefined();
  });

  it('sends as the recipient can be reached, whoever is chosen last, and as the sender chose', () => {
    const { people, intake } = open(everybody, { enableApplessMode: true });
    const enrolled = { ...george, isVirtual: false };
    // Returns false while no channel is shown, otherwise the channel in use.
    const chosen = (kind: 'recipient' | 'patient', data: object) => {
      intake.takeFromChooser(kind, { data });
      return people.showsChannel() && people.interactionMethod();
    };
    expect(chosen('patient', enrolled)).toBe(false);
    expect(chosen('recipient', { id: 152, isVirtual: true })).toBe('magiclink');
    // Choosing the enrolled patient last must not switch the virtual recipient away from the link.
    expect(chosen('patient', enrolled)).toBe('magiclink');

    expect(chosen('recipient', { id: 151, isVirtual: false })).toBe('mobileapp');
    // The sender's own pick has to outlast another choice of the patient.
    people.interactionMethod.set('magiclink');
    expect(chosen('patient', enrolled)).toBe('magiclink');
  });

  it('knows a patient who was just created by the details of the creation', () => {
    const { people, intake } = open(everybody);
    // These details carry the id, site and role under other names: userid becomes userId, siteIds
    // siteId and userType role.
    const createdPatientDetails = { userid: 900, siteIds: '7', userType: 3, mrn: 'N1' };
    people.lockBeforeSource({ locksRecipient: true });
    intake.takeFromChooser('patient', { recipient: { displayname: 'Neo', createdPatientDetails } });
    expect(people.data().patient).toMatchObject({ userId: 900, siteId: '7', role: 3 });
    expect(people.locked().recipient).toBe('');
  });

  it("does not note a late site's registration id on a later choice", async () => {
    const { people, intake, siteAnswers } = open(everybody);
    intake.takeFromChooser('patient', { data: maria });
    const first = people.data().patient;
    intake.takeFromChooser('patient', { data: george });
    // Answers Maria's lookup after George has taken her place.
    siteAnswers[0].next({ data: { getSiteDetails: { registrationId: 'HARBOUR' } } });
    // The answer passes through a promise, so the id is not there right after next.
    await vi.waitFor(() => expect(first?.siteRegistrationId).toBe('HARBOUR'));
    expect(people.data().patient?.siteRegistrationId).toBeUndefined();
  });
});
