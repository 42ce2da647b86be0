/*
 * Checks the rules of the duplicate check as tables of invitee, server reply and expected outcome,
 * without a server. Builders at the top make the replies and verdicts, so a case names just the
 * fields it is about. The three tables cover the reply by user name, the reply by birth date and
 * the messages of the add page.
 */
import type { UserExistsReply } from '../enrolment.records';
import {
  displayDuplicateUserMessage,
  judgeBirthDateReply,
  judgeFirstReply,
} from './duplicate-rules';
import type { Invitation } from './invitation';
import { duplicate, invitation } from './testing';

/**
 * The cases of the chosen user only come out if this record's userid is the same id as 40, which
 * found and idOf(40) use.
 */
const zoe = duplicate();
const found = (data: UserExistsReply['data'] = {}): UserExistsReply => ({
  userExist: true,
  sameTenant: true,
  data: { userid: 40, tenantid: 5, usersList: [zoe], ...data },
});
/**
 * A reply about the MRN or staff id alone: esiExist is set and userExist is not, so idConflict is
 * what can stop it.
 */
const idOf = (userid: number) => ({ sameTenant: true, esiExist: true, userid, displayname: 'Ann' });
/**
 * A typed id matters twice: it can conflict with somebody else's, and it lets matches by user name
 * pass.
 */
const withId = (fields: Partial<Invitation> = {}) => invitation(fields, { MRNumber: 'M1' });
const chosen = { inviteUserDetails: zoe };

const goOn = { next: 'openInvitations' };
const taken = { next: 'stop', isUserNameTaken: true };
const refused = (key: string) => ({
  next: 'stop',
  message: { key, params: { msgMrn: 'M1', displayName: 'Ann' } },
});
/**
 * The status has to equal deletedUserRemovedStatus for removeDeletedUsers to leave nobody.
 */
const onlyDeleted = found({ usersList: [duplicate({ status: 'removed' })] });

/**
 * Written in another form than the dob of the matches, so 'Jun 1, 2011' has to be taken for the
 * same day as '06/01/2011'.
 */
const son = () => invitation({}, { birthDate: 'Jun 1, 2011' });
const born = (dob: string) => duplicate({ dob });
const foundBorn = (dob: string) => found({ usersList: [born(dob)] });

describe('the duplicate check', () => {
  it.each<[string, Invitation, UserExistsReply, object]>([
    ['an unknown patient', invitation(), { sameTenant: true }, { next: 'birthDate' }],
    ['unknown staff', invitation({ currentInviteTab: 'staff' }), { sameTenant: true }, goOn],
    ['an account here', invitation(chosen), found({ realUser: true }), taken],
    ['a stranger', invitation(), { ...found(), sameTenant: false }, taken],
    [
      "another's MRN",
      withId(chosen),
      idOf(41),
      refused('MESSAGES.DUPLICATE_CHECK_MRN_ALREADY_EXISTS'),
    ],
    [
      "another's staff id",
      withId({ currentInviteTab: 'staff' }),
      idOf(40),
      refused('MESSAGES.STAFF_ID_ALREADY_IN_USE'),
    ],
    ["the chosen user's own MRN", withId(chosen), { ...found(), ...idOf(40) }, goOn],
    ['a match', invitation(), found(), { next: 'stop', duplicates: [zoe], isUserNameTaken: false }],
    [
      'a match of no linked branch',
      invitation(),
      found({ tenantid: 8 }),
      { ...taken, duplicates: [zoe] },
    ],
    ['a match beside a new MRN', withId(), found(), goOn],
    ['deleted matches', invitation(), onlyDeleted, goOn],
    ['only a father', son(), foundBorn('03/07/1950'), { next: 'birthDate' }],
    [
      'the son himself',
      son(),
      foundBorn('06/01/2011'),
      { next: 'stop', duplicates: [born('06/01/2011')], isUserNameTaken: false },
    ],
    ['the chosen user', invitation(chosen), found(), goOn],
    ['somebody else than the chosen user', invitation(chosen), found({ userid: 41 }), taken],
  ])('by user name finds %s', (_name, invitee, reply, verdict) => {
    // The linked ids are strings while found has tenantid 5 as a number, so a match counts as
    // linked only if isSameId equates '5' and 5. Tenant 8 is not linked.
    expect(judgeFirstReply(invitee, reply, ['5', '6'])).toEqual(verdict);
  });

  it.each<[string, Invitation, UserExistsReply, object]>([
    ['nobody', invitation(), {}, goOn],
    ['a namesake, also beside a new MRN', withId(), found(), { next: 'stop', duplicates: [zoe] }],
    ['a namesake once a user is chosen', invitation(chosen), found(), goOn],
    ['deleted namesakes', invitation(), onlyDeleted, goOn],
    ["another's MRN", withId(), idOf(41), refused('MESSAGES.DUPLICATE_CHECK_MRN_ALREADY_EXISTS')],
  ])('by birth date finds %s', (_name, invitee, reply, verdict) => {
    expect(judgeBirthDateReply(invitee, reply)).toEqual(verdict);
  });

  it.each<[boolean, UserExistsReply, string | undefined]>([
    [true, { ...found(), esiExist: true }, 'MESSAGES.USER_MRN_ALREADY_EXISTS'],
    [false, { esiExist: true, sameTenant: true }, undefined],
    [true, found(), 'MESSAGES.USER_EMAIL_ALREADY_EXISTS'],
    [true, { userExist: true, crossTenant: true }, 'MESSAGES.USER_EXITS_IN_ANOTHER_TENANT'],
    [true, { userExist: true }, 'MESSAGES.EMAIL_ALREADY_IN_USE'],
  ])('of the add page, with an id: %s, answers %j with %s', (esiOperation, reply, key) => {
    // An expected undefined stands for no objection: with no id to check, esiExist without
    // userExist gives no message.
    expect(displayDuplicateUserMessage({ operation: 'check', esiOperation }, reply)?.key).toBe(key);
  });
});
