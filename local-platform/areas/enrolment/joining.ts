import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { outsidePage } from '../../server/choice-page';
import { fieldsOf } from '../../server/incoming';
import type { Answer, Route } from '../../server/route';
import { addCaregiver, addPartner } from '../../world/builders';
import { emailOf } from '../../world/mailbox';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { isLongEnough, passwordForm, signInLink } from '../password-page';
import { isSameText } from './fields';
import type { OpenInvitation } from './records';

const [server, endpoint, flow] = ['enrolment', 'join', 'invitation'] as const;

/** Where an invited person chooses a password, and so gets an account. */
export function joinLink({ links, linkTokens }: World, { id, invitedBy }: OpenInvitation): string {
  const token = linkTokens.sign({ flow, userId: invitedBy, itemId: id });
  return links.to(server, endpoint, { token });
}

/** For a contact who has agreed. Empty where their address is already somebody's user name. */
export function contactJoinLink(world: World, contact: Person, invitedBy: number): string {
  const { id: virtualUserId, firstName, lastName, username: email, mobile = '' } = contact;
  const userName = [email, mobile].find((name) => name && !world.ownerOf(name));
  if (!userName) return '';
  const open = world.invitations.find((one) => one.virtualUserId === virtualUserId);
  const invitation = open ?? {
    id: world.nextId(),
    userType: AppConstants.userAlternateContact,
    ...{ firstName, lastName, userName, email, mobile, virtualUserId, invitedBy },
    referralCode: '',
  };
  if (!open) world.invitations.push(invitation);
  return joinLink(world, invitation);
}

/** The enrolment site, outside the app. */
export const joiningRoutes: Route[] = [
  {
    method: 'GET',
    server,
    endpoint,
    open: true,
    answer: ({ query }, { world }) => {
      const invitation = invitationOf(world, query['token']);
      return invitation ? passwordForm(titleOf(world)) : endedInvitation(world);
    },
  },
  {
    method: 'POST',
    server,
    endpoint,
    open: true,
    answer: ({ query, body }, { world }) => {
      const invitation = invitationOf(world, query['token']);
      // Somebody else may have got an account with this name since.
      if (!invitation || world.ownerOf(userNameOf(invitation))) return endedInvitation(world);
      const { password } = fieldsOf(body);
      if (!isLongEnough(password)) {
        return passwordForm(titleOf(world), 'This password is too short.');
      }
      join(world, invitation, password);
      const title = `Welcome to ${world.tenant.name}`;
      return outsidePage(title, signInLink(world, userNameOf(invitation)));
    },
  },
];

/** Whoever was invited once for each of her children gets one account, with all of them. */
function join(world: World, invitation: OpenInvitation, password: string): void {
  const own = world.invitations.filter((one) =>
    isSameText(userNameOf(one), userNameOf(invitation)),
  );
  const known = world.people.find(({ id }) => id === invitation.virtualUserId);
  const person = known ?? newcomer(world, own);
  const username = userNameOf(invitation);
  // Who was invited by text message alone may have told the clinic an address since.
  const email = invitation.email || (known && emailOf(known));
  Object.assign(person, {
    account: 'active',
    username,
    email: isSameText(email, username) ? undefined : email || undefined,
    password,
    isFirstLogin: true,
    registrationType: AppConstants.duplicateUserRegType.enroll,
    referralCode: invitation.referralCode,
  });
  world.invitations = world.invitations.filter((one) => !own.includes(one));
}

/** Caregivers and delegated staff have no record before they join. */
function newcomer(world: World, invitations: OpenInvitation[]): Person {
  const [{ firstName, lastName, mobile, roleId }] = invitations;
  const own = { firstName, lastName, mobile: mobile || undefined };
  const patients = invitations.flatMap(({ patientId }) =>
    patientId ? world.person(patientId) : [],
  );
  if (patients.length) return addCaregiver(world, patients, own);
  const providers = world.people.filter(({ id }) =>
    invitations.some(({ delegatorId }) => delegatorId === id),
  );
  const role = world.roles.find(({ id }) => id === roleId);
  if (!providers.length || !role) return addPartner(world, own);
  const [{ partnerId, organisation }] = providers;
  // Delegated staff work where their providers do.
  const siteIds = [...new Set(providers.flatMap((provider) => provider.siteIds))];
  const ofRole = { roleId: role.id, roleName: role.name };
  return addPartner(world, { ...own, ...ofRole, siteIds, partnerId, organisation });
}

/** Who was invited by text message alone signs in with the number. */
export function userNameOf({ userName, mobile }: OpenInvitation): string {
  return userName || mobile;
}

function invitationOf(world: World, token: unknown): OpenInvitation | undefined {
  const { claims } = world.linkTokens.read(token, flow);
  return world.invitations.find(({ id }) => id === claims?.itemId);
}

function titleOf({ tenant }: World): string {
  return `Your account at ${tenant.name}`;
}

function endedInvitation(world: World): Answer {
  const text =
    'This invitation no longer holds. If you have chosen a password already, sign in. Else please ask for a new one.';
  return outsidePage(titleOf(world), `<p>${text}</p>${signInLink(world)}`, 410);
}
