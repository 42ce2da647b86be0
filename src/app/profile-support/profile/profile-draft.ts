import { AppConstants } from '../../core/constants/app-constants';
import type { CountryRow } from '../../core/constants/country-list';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { setCountryCode } from '../../core/helpers/dial-code';
import { capitalize } from '../../core/helpers/text';
import { signsInWithAddress } from '../../core/people/sign-in-name';
import { findCountry } from '../../shared-ui/country/find-country';
import { nationalNumber } from '../../shared-ui/field/phone-digits';
import type { ProfileUser } from './profile-user';
import type { ProfileView } from './profile-view';
import { Absence, absenceOf, outOfOfficeInfoOf } from './settings/absence';

const { signReplaceValue: imagePrefix } = SignatureConstants;
const { configTrue } = AppConstants;

/** Everything that the two Update buttons save. */
export interface ProfileDraft {
  displayName: string;
  firstName: string;
  lastName: string;
  /** The e-mail address, which is also the name to sign in with unless the user has another one. */
  name: string;
  phone: string;
  countryDetails: CountryRow | undefined;
  zip: string;
  /** Null until the site selector has told what it starts with. */
  selectedSiteIds: readonly number[] | null;
  enableSmsNotification: boolean;
  enableAutoHideWebNotification: boolean;
  enableEmailNotification: boolean;
  /** The display name of a tone. */
  selectedNotification: string;
  /** A data URL; empty while nothing was drawn on this page. */
  drawnSignature: string;
  useSavedSign: boolean;
  absence: Absence;
}

export function draftOf(user: ProfileUser, zone: string): ProfileDraft {
  const dialCode = setCountryCode(user.countryCode) || AppConstants.defaultCountryId;
  return {
    displayName: user.displayName ?? '',
    firstName: user.firstName ?? '',
    lastName: user.secondName ?? '',
    name: user.username ?? '',
    phone: String(user.mobile ?? ''),
    countryDetails: findCountry(dialCode, user.countryIsoCode),
    zip: user.zip ?? '',
    selectedSiteIds: null,
    enableSmsNotification: user.enable_sms_notifications === configTrue,
    enableAutoHideWebNotification: user.enable_auto_hide_web_notifications === configTrue,
    enableEmailNotification: user.enable_email_notifications === configTrue,
    selectedNotification: storedTone(user),
    drawnSignature: '',
    useSavedSign: user.useSavedSign ?? false,
    absence: absenceOf(user.oooInfo, zone),
  };
}

function storedTone({ notificationSoundName: name }: ProfileUser): string {
  return isBlank(name) ? AppConstants.defaultNotificationSound : capitalize(name);
}

const withoutPrefix = (image: string | undefined) => (image ?? '').replace(imagePrefix, '');

/** The data URL of the signature to show, or an empty text. */
export function shownSignature(draft: ProfileDraft, user: ProfileUser): string {
  const image = withoutPrefix(draft.drawnSignature || user.savedUserSignature);
  return image && imagePrefix + image;
}

export type ProfileUpdate = ReturnType<typeof updateRecord>;

export function updateRecord(
  draft: ProfileDraft,
  user: ProfileUser,
  view: ProfileView,
  zone: string,
) {
  const { firstName, lastName, useSavedSign } = draft;
  const drawn = withoutPrefix(draft.drawnSignature);
  return {
    displayName: view.displayNameFieldStatus ? draft.displayName : `${firstName} ${lastName}`,
    firstName,
    lastName,
    mobile: nationalNumber(draft.phone, draft.countryDetails?.dialCode),
    countryCode: draft.countryDetails?.dialCode ?? AppConstants.defaultCountryId,
    countryIsoCode: draft.countryDetails?.code,
    languages: user.languages,
    enableAutoHideWebNotifications: Number(draft.enableAutoHideWebNotification),
    enableSmsNotifications: Number(draft.enableSmsNotification),
    enableEmailNotifications: Number(draft.enableEmailNotification),
    name: draft.name,
    notificationSoundName: draft.selectedNotification.toLowerCase(),
    defaultSitesFilter: sitesFilterOf(draft.selectedSiteIds ?? [], user),
    // To the server an empty one means unchanged.
    encodedUserSignature: drawn === withoutPrefix(user.savedUserSignature) ? '' : drawn,
    ...(useSavedSign !== (user.useSavedSign ?? false) && { useSavedSign }),
    outOfOfficeInfo: outOfOfficeInfoOf(draft.absence, zone),
    // The clinic looks after one that is there.
    ...(isBlank(user.zip) && isPresent(draft.zip) && { zip: draft.zip.trim() }),
  };
}

/** Who has chosen all their sites sends none, which means all: those that come later are among them. */
function sitesFilterOf(chosen: readonly number[], { mySites = [] }: ProfileUser): string {
  return mySites.every(({ id }) => chosen.includes(Number(id))) ? '' : chosen.join(',');
}

/** What changes in the user's record once the server has taken the update. */
export function savedFields(
  update: ProfileUpdate,
  user: ProfileUser,
  hasKeptSignature: boolean,
): Partial<ProfileUser> {
  const { encodedUserSignature: signature, useSavedSign } = update;
  return {
    displayName: update.displayName,
    firstName: update.firstName,
    secondName: update.lastName,
    mobile: update.mobile,
    countryCode: update.countryCode,
    countryIsoCode: update.countryIsoCode,
    username: update.name,
    // The name typed at sign-in goes before `username` in requests, and is nobody's from now on.
    ...(signsInWithAddress(user) && { userName: update.name }),
    notificationSoundName: update.notificationSoundName,
    enable_auto_hide_web_notifications: String(update.enableAutoHideWebNotifications),
    enable_sms_notifications: String(update.enableSmsNotifications),
    enable_email_notifications: String(update.enableEmailNotifications),
    oooInfo: update.outOfOfficeInfo,
    ...(update.zip && { zip: update.zip }),
    ...(hasKeptSignature && signature !== '' && { savedUserSignature: signature }),
    ...(useSavedSign !== undefined && { useSavedSign }),
  };
}
