/*
 * Runs the details page and the contact list with the real `PatientHandOver` and router, to check
 * that what a page leaves for the next one belongs to the patient it showed. `pageAt` sets the
 * session's user and returns `visit` and `tap`, which drive one component instance through several
 * entries, while the tests switch the shared context in between. The clients and `NavController`
 * are stubs, and tag replies are held back as subjects, so a test decides when and in which order
 * they arrive. The assertions read the hand-over's signals, not the rendered pages.
 */
import { NO_ERRORS_SCHEMA, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Subject, of } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AlternateContactListPage } from '../contacts/alternate-contact-list-page';
import { AlternateContactsClient } from '../contacts/alternate-contacts-client';
import { PatientDetailsPage } from '../details/patient-details-page';
import type { PatientRecord } from '../search/patient-search.records';
import { UserTagRow, UserTagsClient } from '../search/user-tags-client';
import { patientContextOf } from './patient-context';
import { PatientHandOver } from './patient-hand-over';
import { PatientPaths } from './patient-paths';

const patient = (userid: string, firstname: string, userTags: string): PatientRecord => ({
  userid,
  firstname,
  lastname: 'W',
  displayname: firstname,
  tenantid: '5',
  user: 'Virtual',
  mrn: `MR-${userid}`,
  userTags,
});
/**
 * Tag 9 has no row in `tagRows`, and 2 stands before 1, so the tests see both that unknown tags
 * drop out and that the order is kept.
 */
const nora = patient('103', 'Nora', '2,9,1');
const alice = patient('131', 'Alice', '1');
const tagRows = [
  { id: '1', tag_name: 'Antibiotics' },
  { id: '2', tag_name: 'Fall risk' },
];
/**
 * The id is built from the patient's: index 1 of '103' gives '1031'. Tenant 99 differs from the
 * session's 5, so a test can tell which of them was handed on.
 */
const contactOf = (patientId: string, index: number) => ({
  userId: `${patientId}${index}`,
  patientId,
  tenantId: 99,
  isVirtual: true,
  status: 1,
});

let handOver: PatientHandOver;
let tagReplies: Subject<UserTagRow[]>[];
let back: () => void;

beforeEach(() => {
  tagReplies = [];
  back = vi.fn();
  const navigateForward = (path: string) => TestBed.inject(Router).navigateByUrl(path);
  // `push` returns the new length, so minus 1 it is the index of the subject just added: the first
  // call gets `tagReplies[0]`.
  const getUserTags = () => tagReplies[tagReplies.push(new Subject()) - 1];
  const getAlternateContacts = (id: string) => of([contactOf(id, 0), contactOf(id, 1)]);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: NavController, useValue: { back, navigateForward } },
      { provide: UserTagsClient, useValue: { getUserTags } },
      { provide: AlternateContactsClient, useValue: { getAlternateContacts } },
      { provide: ActivityService, useValue: {} },
      { provide: CommonService, useValue: {} },
      { provide: Questions, useValue: { ask: async () => true } },
    ],
  });
  // Replaces the child components by unknown elements, which the schema tolerates, so that only
  // the page's own template is at work.
  for (const page of [PatientDetailsPage, AlternateContactListPage]) {
    TestBed.overrideComponent(page, {
      set: { imports: [TranslatePipe], schemas: [NO_ERRORS_SCHEMA] },
    });
  }
});

/** A page that stays alive between visits, as it does on the navigation stack. */
function pageAt(path: string, type: Type<unknown>) {
  const config: UserData['config'] = { default_patients_workflow: 'alternateContact' };
  TestBed.inject(SharedService).userData.set({ tenantId: 5, config } as UserData);
  // Assigned here, so `pageAt` has to run before `detailsOf` or any direct use of `handOver`.
  handOver = TestBed.inject(PatientHandOver);
  const router = TestBed.inject(Router);
  let fixture: ReturnType<typeof TestBed.createComponent> | undefined;
  return {
    visit: async (state?: object) => {
      // By default the router ignores a navigation to the URL it is already at, so the page has to
      // be left first for another entry to happen.
      await router.navigateByUrl('/elsewhere');
      await router.navigateByUrl(path, { state });
      // Created on the first visit, after the navigation, and reused later, so what the component
      // keeps survives between visits.
      await (fixture ??= TestBed.createComponent(type)).whenStable();
    },
    tap: async (selector: string) => {
      fixture?.nativeElement.querySelector(selector).click();
      await fixture?.whenStable();
    },
  };
}

const detailsOf = (person: object, userPage = 'invite') =>
  handOver.stamped({ patient: person, displayData: { userPage, header: '', title: '' } });

describe('the details page', () => {
  it("hands on the patient that it shows, and never another one's tags", async () => {
    const page = pageAt(PatientPaths.details, PatientDetailsPage);
    await page.visit(detailsOf(alice));
    await page.visit(detailsOf(nora));
    await page.tap('#invite-patient');
    // Nora's reply arrives first, then Alice's, which was asked for earlier. Alice's has to be
    // dropped, because the shared context is that of 103, not 131.
    tagReplies[1].next(tagRows);
    tagReplies[0].next(tagRows);

    expect(handOver.inviteUserData()).toEqual({ ...nora, type: 'patient' });
    expect(handOver.selectedTag()).toEqual([
      { tagId: 2, tagName: 'Fall risk' },
      { tagId: 1, tagName: 'Antibiotics' },
    ]);
  });

  it("hands on a contact with their own patient and that patient's tags", async () => {
    const page = pageAt(PatientPaths.details, PatientDetailsPage);
    await page.visit(detailsOf(nora));
    tagReplies[0].next(tagRows);
    await page.visit(detailsOf(contactOf('103', 0), 'Alternate Contact'));
    // Another patient takes over the shared context; the visit without a state then has to restore
    // Nora's from what the page kept, tags included.
    handOver.setContext(patientContextOf(alice, 5));
    await page.visit();
    await page.tap('#edit-alternate');

    expect(handOver.inviteUserData()).toMatchObject({
      userid: '103',
      type: 'editAlternate',
      selectedAlternateContact: { userId: '1030' },
    });
    expect(handOver.selectedTag()).toHaveLength(2);
    expect(back).not.toHaveBeenCalled();
  });

  it('leaves nothing to the next session, not even through the history', async () => {
    const page = pageAt(PatientPaths.details, PatientDetailsPage);
    // Stamped before the session ends, like a state left in the browser's history. `forgetSession`
    // resets the stamp, so the page finds neither a match nor anything shown, and goes back.
    const state = detailsOf(nora);
    handOver.handOverPatient(patientContextOf(nora, 5), nora, 'patient');
    TestBed.inject(SharedService).forgetSession();
    await page.visit(state);

    expect(back).toHaveBeenCalledOnce();
    expect([handOver.inviteUserData(), handOver.patientNewInfo()]).toEqual([undefined, undefined]);
  });
});

describe('the contact list', () => {
  it('invites for its own patient, whoever was opened meanwhile', async () => {
    const page = pageAt(PatientPaths.alternateContacts, AlternateContactListPage);
    handOver.setContext(patientContextOf(nora, 5));
    handOver.userPage.set('add');
    await page.visit({ patientId: '103', alternateInviteFromDetails: true });
    // This first choice must not linger: the later tap has to hand on contact 1 alone.
    await page.tap('#data-0');
    await page.visit();
    handOver.setContext(patientContextOf(alice, 5));
    await page.visit();
    await page.tap('#data-1');

    // The patient's data is laid over the contact's row, so `tenantId` is 5, not the row's 99.
    const chosen = {
      userId: '1031',
      patientFirstName: 'Nora',
      identityValue: 'MR-103',
      tenantId: 5,
    };
    expect(handOver.inviteUserData()).toMatchObject({
      userid: '103',
      type: 'caregiver',
      alternateContacts: [chosen],
      selectedAlternateContact: chosen,
    });
    // Setting Alice's context cleared this flag, so it has to have been set anew since.
    expect(handOver.inviteFromAdd()).toBe(true);

    await page.visit();
    await page.tap('.new');
    // An exact match, so a contact left over from the choice before would fail it.
    expect(handOver.inviteUserData()).toEqual({
      ...patientContextOf(nora, 5).patientNewInfo,
      type: 'caregiver',
    });
  });

  it('follows a navigation to another patient and mode', async () => {
    const page = pageAt(PatientPaths.alternateContacts, AlternateContactListPage);
    handOver.setContext(patientContextOf(nora, 5));
    await page.visit({ patientId: 103, alternateInviteFromDetails: true });
    handOver.setContext(patientContextOf(alice, 5));
    // The id is a number here and a string in the context. The living page has to take up both the
    // new patient and the new mode.
    await page.visit({ patientId: 131, alternateInviteFromDetails: false });
    await page.tap('#alt-add-btn');

    await vi.waitFor(() =>
      expect(handOver.patientNewInfo()).toMatchObject({ userid: '131', type: 'regAlternate' }),
    );
  });

  // Either no id at all, or 103 while the context is that of 131: in both cases the list has no
  // context of its own patient.
  it.each([[undefined], [{ patientId: 103 }]])(
    "goes back from the state %j under another patient's context",
    async (state) => {
      const page = pageAt(PatientPaths.alternateContacts, AlternateContactListPage);
      handOver.setContext(patientContextOf(alice, 5));
      await page.visit(state);
      expect(back).toHaveBeenCalledOnce();
    },
  );
});
