/*
 * Lets signed-in people change their own record through the updateUser mutation, and hands on the
 * routes for pictures. A call has to be about the caller, then to pass the objections about
 * address and sites, and only after that is anything written here: first the signature, then the
 * phone that follows, last the changed fields. The check and the change set derive user name and
 * address through the same function, so what is checked for a clash is also what is stored. Fields
 * that were not sent travel as undefined through the change set and are dropped just before the
 * assignment.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { OutOfOfficeInfo } from '../../../src/app/core/state/user-data';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { signaturePng } from '../../server/png';
import { Refusal, type SignedInCall } from '../../server/route';
import { addressFields, emailOf } from '../../world/mailbox';
import { phoneOf, type Person } from '../../world/people';
import { switchOn } from '../../world/settings';
import type { World } from '../../world/world';
import { followPhone } from '../visits/phones';
import { pictureRoutes } from './pictures';

/** What is left out stays as it is. */
interface UserParams {
  name?: string;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  mobile?: string;
  countryCode?: string;
  countryIsoCode?: string;
  languages?: string;
  enableAutoHideWebNotifications?: number;
  enableSmsNotifications?: number;
  enableEmailNotifications?: number;
  notificationSoundName?: string;
  defaultSitesFilter?: string;
  outOfOfficeInfo?: OutOfOfficeInfo;
  encodedUserSignature?: string;
  useSavedSign?: boolean;
  zip?: string;
}

async function updateUser(
  { id, params }: { id: number; params: UserParams },
  { user }: SignedInCall,
  { world }: Platform,
) {
  if (id !== user.id) throw new Refusal(403, 'You can only change your own profile.');
  const objection = objectionTo(params, user, world);
  // An objection is returned, not thrown: the client finds its text in updateStatus, where a
  // successful change carries AppConstants.success.
  if (objection) return { id, updateStatus: objection };

  // An empty signature means that it stays as it is.
  if (params.encodedUserSignature) {
    // Drawn before the other fields are assigned, so a signature that can't be converted rejects
    // the call with none of them changed.
    user.savedSignature = (await signaturePng(params.encodedUserSignature)).toString('base64');
  }
  const entries = Object.entries(changesOf(params, user));
  // Without this filter Object.assign would overwrite stored values with undefined. The loose
  // comparison drops null too, but keeps 0, false and empty lists, so a switch can still be turned
  // off: enableAutoHideWebNotifications of 0 is stored as 0.
  const changes = Object.fromEntries(entries.filter(([, value]) => value != null));
  // Has to run before the assignment. Here user still holds the old values and the merged copy the
  // new ones; afterwards both arguments would say the same.
  followPhone(world, user, { ...user, ...changes });
  Object.assign(user, changes);
  return { id, updateStatus: AppConstants.success, savedUserSignature: user.savedSignature ?? '' };
}

/**
 * Gives the sentence to show, or undefined when the change may go ahead. A name that was left out
 * is no objection.
 */
function objectionTo(params: UserParams, user: Person, world: World): string | undefined {
  if (params.name?.trim() === '') return 'The e-mail address is missing.';
  // Looks up the user name that would result from the change, not the text as sent. People who
  // keep their name find themselves as its owner, which is why the next check lets the user
  // through.
  const owner = world.ownerOf(namesOf(params, user).username);
  if (owner && owner !== user) {
    return 'Somebody else has this e-mail address.';
  }
  // A filter that was not sent gives undefined and counts as fine, and so does an empty list, for
  // which every is true. With own sites 3 and 5, "3,5" passes and "3,8" is refused.
  const hasOwnSites = siteIdsOf(params)?.every((siteId) => user.siteIds.includes(siteId)) ?? true;
  return hasOwnSites ? undefined : 'You can only choose among your own sites.';
}

/** Whoever has no address gets their user name to see, and sends it back. */
function namesOf({ name }: UserParams, user: Person): Pick<Person, 'username' | 'email'> {
  const address = name?.trim();
  const isNew = address && address !== (emailOf(user) || user.username);
  return isNew ? addressFields(user, address) : { username: user.username, email: user.email };
}

/**
 * Turns "3,5" into [3, 5]. Splitting an empty text yields one empty piece, which Number would make
 * 0, a site nobody chose; dropping empty pieces gives an empty list instead. A missing filter
 * stays undefined and so changes nothing.
 */
function siteIdsOf({ defaultSitesFilter }: UserParams): number[] | undefined {
  return defaultSitesFilter?.split(',').filter(Boolean).map(Number);
}

function changesOf(params: UserParams, user: Person): Partial<Person> {
  // The present names stand in for those not sent, so the display name is compared with the full
  // name as it will be after this change, not as it was.
  const { firstName = user.firstName, lastName = user.lastName, displayName } = params;
  // Sent parts override the stored phone one by one, so a client that sends only a mobile number
  // keeps its country code. The two are stored joined: "+1" and "5550100" become "+15550100".
  const { countryCode, mobile } = { ...phoneOf(user), ...params };
  const switches = { email: params.enableEmailNotifications, sms: params.enableSmsNotifications };
  // A switch of 0 puts its channel into optedOutOf, 1 takes it out, and a missing one keeps the
  // present state: whoever has opted out of sms and sends only 0 for email ends up with both. A
  // stored zip wins over a sent one, so it can be filled in here but not replaced.
  return {
    ...namesOf(params, user),
    firstName,
    lastName,
    // The usual one is not kept, so that it follows a name that the clinic corrects.
    ownDisplayName: displayName === `${firstName} ${lastName}` ? '' : displayName,
    mobile: mobile && countryCode + mobile,
    countryIsoCode: params.countryIsoCode,
    languages: params.languages,
    optedOutOf: (['email', 'sms'] as const).filter((channel) =>
      switches[channel] == null ? user.optedOutOf?.includes(channel) : !switches[channel],
    ),
    autoHidesNotifications: params.enableAutoHideWebNotifications,
    notificationSound: params.notificationSoundName,
    defaultSiteIds: siteIdsOf(params),
    outOfOffice: params.outOfOfficeInfo,
    useSavedSign: params.useSavedSign,
    zip: user.zip || params.zip?.trim(),
  };
}

/** What users change about themselves. */
export const userProfile: Area = {
  seed(world) {
    switchOn(
      world,
      ConfigKeys.enableIDM,
      ConfigKeys.enableSaveSignatureToProfile,
      ConfigKeys.webNotificationHideBehaviour,
      ConfigKeys.patientMessageNotification,
      ConfigKeys.staffMsgSmsNotification,
      ConfigKeys.enableEmailPatient,
      ConfigKeys.enableEmailStaff,
    );
  },
  routes: pictureRoutes,
  graphql: [
    {
      endpoint: 'default',
      schema: `
        input outOfOfficeInfo {
          isOutOfOffice: Boolean
          startDateTime: String
          endDateTime: String
          message: String
        }
        input UserParams {
          mobile: String
          countryCode: String
          countryIsoCode: String
          languages: String
          enableAutoHideWebNotifications: Int
          enableSmsNotifications: Int
          enableEmailNotifications: Int
          profileUpdate: Boolean
          name: String
          notificationSoundName: String
          isCaregiver: Boolean
          defaultSitesFilter: String
          encodedUserSignature: String
          useSavedSign: Boolean
          zip: String
          displayName: String
          firstName: String
          lastName: String
          outOfOfficeInfo: outOfOfficeInfo
        }
        type UpdatedUser { id: Int, updateStatus: String, savedUserSignature: String }
        extend type Mutation {
          updateUser(sessionToken: String!, id: Int!, params: UserParams!): UpdatedUser
        }
      `,
      answers: { updateUser },
    },
  ],
};
