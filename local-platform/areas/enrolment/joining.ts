import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { outsidePage } from '../../server/choice-page';
import { fieldsOf } from '../../server/incoming';
import type { Answer, Route } from '../../server/route';
import { addCaregiver, addPartner } from '../../world/builders';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { isLongEnough, passwordForm, signInLink } from '../password-page';
import type { OpenInvitation } from './records';

const [server, endpoint, flow] = ['enrolment', 'join', 'invitation'] as const;

/** Where an invited person chooses a password, and so gets an account. */
export function joinLink({ links, linkTokens }: World, { id, invitedBy }: OpenInvitation): string {
  const token = linkTokens.sign({ flow, userId: invitedBy, itemId: id });
  return links.to(server, endpoint, { token });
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

function join(world: World, invitation: OpenInvitation, password: string): void {
  const person =
    world.people.find(({ id }) => id === invitation.virtualUserId) ?? newcomer(world, invitation);
  Object.assign(person, {
    account: 'active',
    username: userNameOf(invitation),
    password,
    isFirstLogin: true,
    registrationType: AppConstants.duplicateUserRegType.enroll,
    referralCode: invitation.referralCode,
  });
  world.invitations = world.invitations.filter((one) => one !== invitation);
}

/** Caregivers and delegated staff have no record before they join. */
function newcomer(
  world: World,
  { patientId, firstName, lastName, mobile }: OpenInvitation,
): Person {
  const own = { firstName, lastName, mobile: mobile || undefined };
  return patientId ? addCaregiver(world, [world.person(patientId)], own) : addPartner(world, own);
}

/** Who was invited by text message alone signs in with the number. */
function userNameOf({ userName, mobile }: OpenInvitation): string {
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
  const text = 'This invitation no longer holds. Please ask for a new one.';
  return outsidePage(titleOf(world), `<p>${text}</p>`, 410);
}
