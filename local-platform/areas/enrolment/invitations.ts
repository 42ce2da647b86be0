/*
 * Opens invitations, sends them by email or text message and keeps them in `world.invitations`
 * until the invitee joins. `prescribe` is the centre: it checks rights, settles whether the person
 * has an account, creates a missing record through `createUser`, and then lets `invite` replace or
 * refuse earlier invitations and send the link. `enroll` comes before it and adds the referral
 * code that `prescribe` reads from the record. Failures take two ways: missing rights throw, while
 * problems with the invitee come back as a reply with status code 10 or 20. The other functions
 * count open invitations and hand out referral codes.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type {
  MiddlewareReply,
  ReferralCodesReply,
} from '../../../src/app/user-enrolment/enrolment.records';
import { fieldsOf, textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { hasAccount, isCaregiver, type Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { requirePatient } from '../rights';
import { askToLookAfter } from './contacts';
import { birthDateOf, hasName, isSameText, mobileOf, type Fields } from './fields';
import { recordsOf } from './known-people';
import { joinLink, userNameOf } from './joining';
import type { OpenInvitation } from './records';
import { kindOfPerson, kindOfType, requireRight } from './rights';
import { createUser } from './users';

export function referralCodesOf(world: World, user: Person): ReferralCodesReply {
  // Codes are keyed by kind, so a later code of the same kind and owner would replace the earlier
  // one in the reply. Calling it with undefined picks the clinic's own codes, which have no
  // `ownerId`.
  const ownedBy = (id?: number) =>
    Object.fromEntries(
      world.referralCodes
        .filter(({ ownerId }) => ownerId === id)
        .map(({ kind, code }) => [kind, { referralCode: code }]),
    );
  return {
    status: { statusMessage: AppConstants.success },
    referralCodes: { personalCodes: ownedBy(user.id), tenantDefault: ownedBy(undefined) },
  };
}

/** Those of the person at the address or number: a family may share one. */
export function countInvitations(world: World, fields: Fields): number {
  const { email: address, firstName, lastName } = fields;
  const born = birthDateOf(fields['birthDate'], 'MMMDYYYY');
  return world.invitations.filter((one) => {
    // The date of birth comes from the invitee's record, as invitations hold none. Caregivers and
    // delegated staff have no linked record, so theirs stays unknown.
    const known = world.people.find(({ id }) => id === one.virtualUserId)?.dateOfBirth;
    const isThere = [userNameOf(one), one.email || one.mobile].some((to) =>
      isSameText(to, address),
    );
    // Dates of birth rule somebody out only if both are known and differ; a missing one leaves the
    // decision to the name.
    const isNamed = hasName(one, firstName, lastName) && (!born || !known || born === known);
    // An empty address must not count, since it would equal an invitation's empty user name.
    // Without a first name, the address alone decides.
    return textOf(address) && isThere && (!textOf(firstName) || isNamed);
  }).length;
}

export function enroll(world: World, user: Person, body: Fields): Fields {
  const record = fieldsOf(body['data']);
  const kind = kindOfType(fieldsOf(record['userInfo'])['userType']);
  requireRight(user, 'invite', kind);
  const code = world.referralCodes.find((one) => one.code === body['referralCodes']);
  // An unknown code has no kind and fails the first test, so `code.ownerId` is never read from
  // undefined. A clinic code has no owner and falls back to the user's own id, which always
  // passes; OKAFOR-PATIENT passes for user 35 alone.
  if (code?.kind !== kind || (code.ownerId ?? user.id) !== user.id) {
    throw new Refusal(403, 'This referral code is not yours to use.');
  }
  return { ...record, referralCode: code.code };
}

function answer(statusCode: number, statusMessage: string, enrollUserId?: number): MiddlewareReply {
  return { result: [{ status: { statusCode, statusMessage }, enrollUserId }] };
}

function firstOf(list: unknown): Fields | undefined {
  return Array.isArray(list) && list.length > 0 ? fieldsOf(list[0]) : undefined;
}

/** The middleware's web hook: it opens the invitation and sends it. */
export function prescribe(world: World, user: Person, record: Fields): MiddlewareReply {
  const info = fieldsOf(record['userInfo']);
  const kind = kindOfType(info['userType']);
  requireRight(user, 'invite', kind);
  const named = firstOf(info['patients']);
  const patient = named && requirePatient(world, user, named['patientId']);

  // A missing, empty or non-numeric id becomes undefined, which below means that there is no
  // record yet. With a delegator, the id is that of the provider's record and not the invitee's.
  const recordId = Number(info['virtualUserId']) || undefined;
  const delegator = firstOf(info['delegators']);
  // Without a user name nobody has looked for duplicates: the record may be a patient's, or somebody
  // with an account.
  const invitee = delegator ? undefined : world.people.find(({ id }) => id === recordId);
  const enrolled = invitee && hasAccount(invitee) ? invitee : undefined;
  // An account is looked for under the user name, or the email address if none was sent, and after
  // that through the record itself.
  const holder = world.ownerOf(info['userId'] || info['email']) ?? enrolled;
  if (holder) {
    // An enrolled contact needs no second account to look after one more patient.
    const isNewLink =
      patient &&
      (holder.contact || isCaregiver(holder)) &&
      !holder.patientIds?.includes(patient.id);
    // Code 10 stands for an existing account. It is avoided only if a contact or caregiver is
    // being linked to a patient they do not look after yet, and they have no `branchId`.
    if (!isNewLink || holder.branchId) return answer(10, 'This user name is enrolled already.');
    askToLookAfter(world, user, patient, holder, textOf(info['relation']));
    // The id in this reply is that of the account holder; the success at the end returns the id of
    // the invitation.
    return answer(0, AppConstants.success, holder.id);
  }
  const mobile = mobileOf(info['countryCode'], info['mobile']) ?? '';
  if (!textOf(info['email']) && !mobile) {
    return answer(20, 'An invitation needs an email address or a mobile number.');
  }

  // Somebody of a linked branch was deleted there to be invited here, and so was their only record.
  // Relatives and delegated staff get one when they join.
  if (!recordId && info['userType'] === kind) {
    // The record is created first, and the call then repeats with its id, so the second pass skips
    // this block. Relatives never come here, because their user type differs from the kind it maps
    // to.
    const { userId, error = '' } = createUser(world, user, virtualUserOf(info));
    if (!userId) return answer(20, error);
    return prescribe(world, user, { ...record, userInfo: { ...info, virtualUserId: userId } });
  }

  const code = textOf(record['referralCode']);
  if (invitee && kindOfPerson(invitee) !== kind) {
    return answer(20, 'This email address belongs to another kind of user.');
  }
  const userName = textOf(info['userId']) || textOf(info['email']) || mobile;
  // For delegated staff the record id is the provider's, so it is withheld and `isPromised`
  // compares names instead.
  if (isPromised(world, userName, info, delegator ? undefined : recordId)) {
    const text = `Somebody else was invited with the user name ${userName}. Please choose another one.`;
    return answer(20, text);
  }
  const ties = delegator
    ? { delegatorId: recordId, roleId: Number(info['tenantRoleId']) }
    : { virtualUserId: recordId };
  const invitation = invite(world, user, info, code, { ...ties, patientId: patient?.id });
  if (!invitation) return answer(20, 'This person was invited already.');
  // The provider is invited along with the delegate unless that record has an account. The result
  // is not looked at, so a provider who was invited already does not fail the delegate's
  // invitation.
  const isWanted = delegator?.['isVirtualStaff'] === AppConstants.noValue;
  if (isWanted && !world.people.some((one) => one.id === recordId && hasAccount(one))) {
    const provider = { ...delegator, countryCode: info['countryCode'] };
    invite(world, user, provider, code, { virtualUserId: recordId });
  }
  return answer(0, AppConstants.success, invitation.id);
}

function virtualUserOf(info: Fields): Fields {
  const idsOf = (list: unknown, name: string) =>
    Array.isArray(list) ? list.map((row) => textOf(fieldsOf(row)[name])).join(',') : '';
  // The invitation's own fields are kept, and those that `createUser` is given under other names
  // are added after them, so the added ones win. Tag rows with the ids "3" and "8" become "3,8".
  return {
    ...info,
    firstname: info['firstName'],
    lastname: info['lastName'],
    dob: info['birthDate'],
    cell: info['mobile'],
    zipcode: info['zipCode'],
    mrn: info['MRNumber'],
    tags: idsOf(info['tags'], 'tagId'),
    siteIds: info['siteIds'] || idsOf(info['sites'], 'siteId'),
    source: AppConstants.enrollPartialSource,
  };
}

/** The first of the two to join would leave the other one without an account. */
function isPromised(world: World, userName: string, info: Fields, recordId?: number): boolean {
  // With a record on both sides, the ids decide, so a person may be invited again under the same
  // user name even after a change of name. If either lacks one, a different name means a different
  // person.
  return world.invitations.some(
    (one) =>
      isSameText(userNameOf(one), userName) &&
      (one.virtualUserId && recordId
        ? one.virtualUserId !== recordId
        : !hasName(one, info['firstName'], info['lastName'])),
  );
}

type Ties = Pick<OpenInvitation, 'virtualUserId' | 'delegatorId' | 'roleId' | 'patientId'>;

/** To the same person, for the same patient. Caregivers and delegated staff have only their name. */
function openInvitations(world: World, info: Fields, ties: Ties): OpenInvitation[] {
  // Unset ties must match too: an invitation without a patient is not the same as one for patient
  // 12, so a caregiver can hold one for each child.
  return world.invitations.filter(
    (one) =>
      one.virtualUserId === ties.virtualUserId &&
      one.delegatorId === ties.delegatorId &&
      one.patientId === ties.patientId &&
      (ties.virtualUserId || hasName(one, info['firstName'], info['lastName'])),
  );
}

/** Nothing for somebody who has this invitation already. One to a new address ends the former. */
function invite(
  world: World,
  user: Person,
  info: Fields,
  code: string,
  ties: Ties,
): OpenInvitation | undefined {
  const email = textOf(info['email']);
  const mobile = mobileOf(info['countryCode'], info['mobile']) ?? '';
  const former = openInvitations(world, info, ties);
  // This comes before any change, so a repeated invitation leaves the list as it was and sends no
  // message.
  if (former.some((one) => isSameText(one.email || one.mobile, email || mobile))) return undefined;
  if (former.length) {
    // Links are looked up by invitation id, so removing the former ones makes their links lead to
    // the page for ended invitations.
    world.invitations = world.invitations.filter((one) => !former.includes(one));
    const record = world.people.find(({ id }) => id === ties.virtualUserId);
    // Or her documents would still go to somebody else.
    if (record && email) record.username = email;
  }
  // With just a mobile number, `userName` stays empty, and `userNameOf` falls back to the number
  // when it is needed.
  const invitation = added(world.invitations, {
    id: world.nextId(),
    userType: textOf(info['userType']),
    firstName: textOf(info['firstName']),
    lastName: textOf(info['lastName']),
    userName: textOf(info['userId']) || email,
    email,
    mobile,
    invitedBy: user.id,
    referralCode: code,
    ...ties,
  });
  const { name } = world.tenant;
  const text = `Hello ${invitation.firstName}, ${displayName(user)} invites you to ${name}. Choose a password here: ${joinLink(world, invitation)}`;
  // One message goes out: by email if there is an address, even when a mobile number was given
  // too.
  if (email) world.mailbox.email(email, `Your invitation to ${name}`, text);
  else world.mailbox.sms(mobile, text);
  return invitation;
}

/** The enrolment site gives a new colleague referral codes of their own. It knows no sessions. */
export function signUpAtEnrolmentSite(world: World, body: Fields) {
  const { firstName, lastName, email } = fieldsOf(body['userInfo']);
  // No date of birth is sent here, so the name and the address together have to find the person,
  // and only a record with an account counts.
  const person = recordsOf(world, { firstName, lastName }, { addresses: [email] }).find(hasAccount);
  if (body['tenantId'] !== world.tenant.config[ConfigKeys.token] || !person) {
    return { status: { statusCode: '20', statusMessage: 'There is no such clinic or user.' } };
  }
  // Calling this twice adds no second code, and somebody who owns a code of any kind gets none.
  // Person 40 would get PATIENT-40.
  if (!world.referralCodes.some(({ ownerId }) => ownerId === person.id)) {
    world.referralCodes.push({ code: `PATIENT-${person.id}`, kind: 'patient', ownerId: person.id });
  }
  return { status: { statusCode: '0', statusMessage: AppConstants.success } };
}
