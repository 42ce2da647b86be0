import type { FieldRules } from '../../core/helpers/merge-record';
import type { FieldNames } from '../../core/ui/concurrent-changes';
import { nationalNumber } from '../../shared-ui/field/phone-digits';
import type { ProfileDraft } from './profile-draft';

/** How the changes from two devices are told apart, and what the user reads of them. */
export const profileFields: FieldRules<ProfileDraft> & FieldNames<ProfileDraft> = {
  together: [['phone', 'countryDetails']],
  toCompare: (draft, field) => {
    if (field === 'selectedSiteIds') return draft.selectedSiteIds?.toSorted();
    // The server keeps it without the 1 that was typed before it.
    if (field === 'phone') return nationalNumber(draft.phone, draft.countryDetails?.dialCode);
    return draft[field];
  },
  labels: {
    displayName: 'LABELS.DISPLAY_NAME',
    firstName: 'LABELS.FIRST_NAME',
    lastName: 'LABELS.LAST_NAME',
    name: 'LABELS.EMAIL',
    phone: 'LABELS.CELL_NUMBER',
    zip: 'LABELS.ZIP',
    selectedSiteIds: 'LABELS.SITES',
    enableSmsNotification: 'LABELS.ENABLE_SMS_NOTIFICATION',
    enableAutoHideWebNotification: 'LABELS.ENABLE_AUTO_HIDE_WEB_NOTIFICATION',
    enableEmailNotification: 'LABELS.ENABLE_EMAIIL_NOTIFICATION',
    selectedNotification: 'LABELS.NOTIFICATION_SOUND',
    absence: 'LABELS.OUT_OF_OFFICE_SETTINGS',
  },
};
