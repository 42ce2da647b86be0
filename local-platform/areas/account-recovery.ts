import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { fieldsOf, isRecord } from '../server/incoming';
import { Refusal } from '../server/route';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { limitGuesses } from './links/guess-limit';
import { isLongEnough } from './password-page';
import { changePassword, mailPasswordResetLink } from './password-reset';

const wrongPassword = 'The present password is wrong.';

/** Ways back for people who have lost their password or user name, and their own first password. */
export const accountRecovery: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.forgotPasswordApi,
      open: true,
      answer: ({ body }, { world }) => {
        const person = world.findAccount(usernameInFilter(body));
        if (person?.account !== 'active') return { status: 40 };
        mailPasswordResetLink(world, person);
        return { status: 0 };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.resetPassword,
      answer: ({ body, session, user }, platform) => {
        const { world } = platform;
        const fields = fieldsOf(body);
        const isDone = isRepeated(fields, user);
        const isRight = isDone || fields['oldPassword'] === user.password;
        const errorMessage =
          limitGuesses(world, user, () => (isRight ? undefined : wrongPassword)) ??
          (isDone ? undefined : refusalOf(fields, user, world.tenant));
        if (errorMessage) return { status: 1, errorMessage };
        if (!isDone) changePassword(platform, user, String(fields['password']), session);
        return { status: 0 };
      },
    },
    {
      method: 'GET',
      endpoint: ApiEndpoints.userLookupEndpoint,
      open: true,
      answer: ({ query }, { world }) => {
        // A father and his son may share their name, address and phone.
        const found = world.people.filter((one) => matchesLookup(world, one, query));
        if (!found.length) {
          throw new Refusal(404, 'We found nobody with these details. Please check them.');
        }
        for (const person of found) {
          world.mailbox.tell(person, 'Your user name', `Your user name is ${person.username}.`);
        }
        return { message: 'We found you, and have sent you your user name.' };
      },
    },
  ],
};

/** The filter that names the user: uid eq 'ann@clinic.test', quotes inside escaped. */
function usernameInFilter(body: unknown): string {
  const { input } = fieldsOf(body);
  const filter = isRecord(input) ? String(input['queryFilter']) : '';
  const [, name] = /^uid eq '((?:[^'"\\]|\\.)+)'$/.exec(filter) ?? [];
  if (!name) throw new Refusal(400, 'The filter cannot be read.');
  return name.replace(/\\(.)/g, '$1');
}

/** The answer to the first try was lost on its way, and the old password has gone since. */
function isRepeated({ password, oldPassword }: Record<string, unknown>, user: Person): boolean {
  return !user.mustChangePassword && password === user.password && oldPassword !== password;
}

function refusalOf(
  fields: Record<string, unknown>,
  user: Person,
  tenant: { id: number; key: string },
): string | undefined {
  const { password, oldPassword, userId, tenantId, tenantKey, username } = fields;
  const isOwn =
    userId === user.id &&
    tenantId === tenant.id &&
    tenantKey === tenant.key &&
    String(username).toLowerCase() === user.username.toLowerCase();
  if (!isOwn) return 'This is not your account.';
  if (!isLongEnough(password)) return 'The new password is too short.';
  return password === oldPassword ? 'This password was used before.' : undefined;
}

/** Patients are found by their date of birth, others by an email address or a mobile number. */
function matchesLookup(world: World, person: Person, query: Record<string, string>): boolean {
  const { firstName = '', lastName = '', dob, email, mobile } = query;
  const isNamed = [
    [firstName, person.firstName],
    [lastName, person.lastName],
  ].every(([asked, own]) => asked.toLowerCase() === own.toLowerCase());
  if (!isNamed || person.account !== 'active' || person.branchId) return false;
  if (dob) return dob === person.dateOfBirth;
  // Clients encode the address before they encode the query.
  const address = decodeURIComponent(email ?? '');
  return (
    world.peopleAt(address).includes(person) || (!!mobile && !!person.mobile?.endsWith(mobile))
  );
}
