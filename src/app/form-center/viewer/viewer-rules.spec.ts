/*
 * Checks the viewer's pure rules by tables of small records: who may fill or edit, how a form is
 * sent, where it leads and what is shown. Other cases cover the form's address and the messages
 * from its frame. Records pass through `openFormOf`, as in the app, so a change there can break
 * cases that seem to test another rule. Ids are given now as numbers, now as text, because the
 * rules must treat both alike.
 */
import { answeredFields, mayEditSubmission } from './details/form-details';
import { formEmbedUrl, formRequest } from './embed-address';
import { readFrameMessage } from './frame-messages';
import { formViewFrame, linesAbout, openFormOf, returnPathOf } from './viewer-rules';
import type { ViewData, ViewedForm } from './viewer-state';

const open = (viewData: ViewData, formStatus?: string) =>
  openFormOf({ viewData, formStatus }, { hasApplessModel: true, harbrookFlag: false });

describe('the viewer', () => {
  // The user is '34' throughout. No row names a channel or a recipient, so each form is sent as
  // 'mobileapp' and the rule for appless forms cannot let anyone fill it by accident.
  it.each<[string, ViewedForm, string, boolean]>([
    [
      'the sender of a pending form',
      { fromId: '34', recipient_id: 61, recipient_grp_id: 3 },
      'pending',
      true,
    ],
    ['the sender of one that allows edits', { fromId: 34, allowEdit: '1' }, 'pending', false],
    ['the same once it is archived', { fromId: 34, allowEdit: '1' }, 'archived', true],
    ['a patient', { fromId: 1, recipient_id: '34', recipient_grp_id: '3' }, 'pending', false],
    ['a practitioner', { fromId: 1, recipient_id: 34, staff_facing: '2' }, 'pending', false],
    ['the author of a draft', { fromId: 34 }, 'draft', false],
  ])('decides whether %s only reads', (_who, form, status, isReadOnly) => {
    expect(formViewFrame(open({ form }, status), '34')).toBe(isReadOnly);
  });

  const verified = { userid: 1, mobVerificationStatus: 1, emailVerificationStatus: 1 };
  // '7--1' is split into '7' and '1', and '7' finds this virtual contact without a password.
  // '8--1' finds no contact, so the form falls back to 'mobileapp'.
  const withContact = { userid: 1, alternateContacts: [{ userId: 7, isVirtual: true }] };
  it.each<[ViewData, string]>([
    [{ form: {}, interactionChannel: 'appless' }, 'appless'],
    [{ form: {}, recipient: verified }, 'appless'],
    [{ form: {}, recipient: { ...verified, passwordStatus: 'true' } }, 'mobileapp'],
    [{ form: { alternateSelectedId: '7--1' }, recipient: withContact }, 'appless'],
    [{ form: { alternateSelectedId: '8--1' }, recipient: withContact }, 'mobileapp'],
    [{ form: { appless_mode: 1 } }, 'appless'],
  ])('sends %j as %s', (viewData, mode) => {
    expect(open(viewData).formSendMode).toBe(mode);
  });

  // The row's own `formStatus` makes it a draft. A pending form with `staff_facing` 2 still leads
  // to the completed forms, as it is for a practitioner.
  it.each<[ViewedForm, string | undefined, string]>([
    [{ formStatus: 'draft' }, 'draft', 'draft-forms'],
    [{}, 'pending', 'pending-forms'],
    [{ staff_facing: 2 }, 'pending', 'completed-forms'],
    [{}, undefined, 'completed-forms'],
  ])('returns from %j of %s to %s', (form, status, path) => {
    expect(returnPathOf(open({ form }, status))).toBe(`/form-center/${path}`);
  });

  it('tells on a phone, which hides the head of the page, for which child a form is', () => {
    const form = { patientDisplayName: 'Max Chen (Wei Chen)', caregiver_dob: '02/29/2020' };
    // The second argument stands for the hidden head. With it, an `associated_user_id` of 106
    // brings the line and 0 does not; the caregiver's birth date is the one shown.
    const lines = (id: number) =>
      linesAbout(open({ form: { ...form, associated_user_id: id } }), true);
    expect(lines(106).map(({ text }) => text)).toEqual(['Max Chen (Wei Chen) – 02/29/2020']);
    expect(lines(0)).toEqual([]);
  });

  it.each([false, true])("encodes a partner's values once (cleared: %s)", (isCleared) => {
    // The record number comes already encoded, and a second encoding would turn its %26 into
    // %2526. The document id comes raw: left unencoded, its '&id=9' would become a second `id`,
    // and `Object.fromEntries` would keep that 9 instead of 5.
    const form = { id: 5, patientMRN: encodeURIComponent('A&B #1%'), externalDocumentId: 'x&id=9' };
    const formReq = formRequest(open({ form, facing: 'staff' }), 'ticket');
    const { searchParams } = new URL(formEmbedUrl({ base: 'https://f.test/', formReq }, isCleared));
    expect(Object.fromEntries(searchParams)).toMatchObject({
      id: '5',
      patientMRN: 'A&B #1%',
      externalDocumentId: 'x&id=9',
    });
    expect(searchParams.has('clearForm')).toBe(isCleared);
  });

  // The same height of 800 gives a frame of 800 from the object but 820 from the text, with an
  // overlay of 860 for both. Unreadable heights yield nothing, a blank language falls back to
  // 'en', and a title with a stray % is kept as it came.
  it.each([
    [{ formIframeHeight: '800' }, { heights: { frame: 800, overlay: 860 } }],
    ['iframeHeight=800=1', { heights: { frame: 820, overlay: 860 } }],
    ['iframeHeight=tall', {}],
    ['iframeLanguage=', { language: 'en' }],
    ['iframePageTitle=Caf%C3%A9+form%201', { title: 'Café form 1' }],
    ['iframePageTitle=100%', { title: '100%' }],
    ['iframeUnsaved=1', { isUnsaved: true }],
  ])('reads the message %j', (data, expected) => {
    expect(readFrameMessage(data)).toEqual(expected);
  });

  it('lets only whoever filled a submission edit it', () => {
    const form = { allowEdit: '1', fromId: 34, recipient_id: 61 };
    // With `staff_facing` 1 the sender 34 is the one who filled it, with 0 the recipient 61. An
    // `admin_archived` of 2 then bars even that recipient.
    const editors = (staff_facing: number) =>
      [34, 61].filter((id) => mayEditSubmission({ ...form, staff_facing }, id));
    expect([editors(1), editors(0)]).toEqual([[34], [61]]);
    expect(mayEditSubmission({ ...form, staff_facing: 0, admin_archived: 2 }, 61)).toBe(false);
  });

  it('shows plain answers as text, and no field without one', () => {
    const structuredFormResult = [
      null,
      { element_type: 'text', value: '' },
      { element_type: 'text', value: '<b>Red</b> &amp; warm' },
      { element_type: 'file', value: '<a>photo</a>' },
    ];
    // Of four entries two remain: null and the blank value are dropped. The text loses its tags
    // and has &amp; decoded, while a file's value keeps its link markup.
    expect(answeredFields({ structuredFormResult }).map(({ value }) => value)).toEqual([
      'Red & warm',
      '<a>photo</a>',
    ]);
  });
});
