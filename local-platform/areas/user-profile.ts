/*
 * Lets users change their own signature settings through one GraphQL mutation. The schema takes
 * many more fields than the server stores, so updateUser first checks whose profile it is, then
 * looks for fields it does not keep, and touches the user only when both checks have passed.
 */
import type { Area } from '../area';
import { signaturePng } from '../server/png';
import { Refusal, type SignedInCall } from '../server/route';

/**
 * Null stands beside a missing value because GraphQL lets a client send either for an optional
 * field.
 */
interface UserParams {
  profileUpdate?: boolean;
  encodedUserSignature?: string | null;
  useSavedSign?: boolean | null;
}

/**
 * The satisfies clause stops a misspelt name from compiling, while the type string[] lets includes
 * take any key. The profileUpdate flag passes the check, but no value is read from it.
 */
const keptParams: string[] = [
  'profileUpdate',
  'encodedUserSignature',
  'useSavedSign',
] satisfies (keyof UserParams)[];

async function updateUser(
  { id, params }: { id: number; params: UserParams },
  { user }: SignedInCall,
) {
  if (id !== user.id) throw new Refusal(403, 'You can only change your own profile.');
  // Goes by the names sent, not their values, so even a null mobile counts. One such field refuses
  // the whole update, the signature included.
  const unkept = Object.keys(params).find((name) => !keptParams.includes(name));
  if (unkept) throw new Refusal(501, `This server does not keep ${unkept}.`);

  // An empty signature means that it stays as it is.
  if (params.encodedUserSignature) {
    // The conversion is awaited before anything is assigned, so if it fails, both the old
    // signature and the flag below stay.
    user.savedSignature = (await signaturePng(params.encodedUserSignature)).toString('base64');
  }
  // Null or a missing value keeps the stored choice; false is a real answer and replaces it.
  user.useSavedSign = params.useSavedSign ?? user.useSavedSign;
  return { id, updateStatus: '1', savedUserSignature: user.savedSignature ?? '' };
}

/** What users change about themselves. */
export const userProfile: Area = {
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
