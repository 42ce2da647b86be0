/*
 * Puts into words who a participant is: the name with its additions, the role, and the details
 * with icon and label. The functions keep no state and leave out what is missing, so callers get
 * only parts that have a text.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { UserData } from '../../core/state/user-data';
import type { TextService } from '../../core/ui/text-service';
import type { ChatParticipant } from '../chat-records';

export interface ParticipantDetail {
  icon: string;
  /** A translation key, for screen readers. */
  label: string;
  text: string;
  link?: string;
}

export function participantName(
  texts: Pick<TextService, 'translate'>,
  user: ChatParticipant,
  reader: Pick<UserData, 'userId' | 'tenantId'> | undefined,
): string {
  // A person without a tenant counts as belonging here. Without a reader, any tenant given counts
  // as another one.
  const isElsewhere =
    isPresent(user.tenantid) && Number(user.tenantid) !== Number(reader?.tenantId);
  // Conditions that don't hold leave false in the list, and the filter drops it. Ann, acting for
  // George and without a password status, becomes "George (Ann) (LABELS.VIRTUAL)" when the
  // translator returns its keys.
  return [
    Number(user.caregiver_userid)
      ? `${user.caregiver_displayname} (${user.displayName})`
      : user.displayName,
    Number(user.userId) === Number(reader?.userId) && `(${texts.translate('LABELS.ME')})`,
    !user.passwordStatus && `(${texts.translate('LABELS.VIRTUAL')})`,
    isElsewhere && `[${user.tenantName}]`,
  ]
    .filter(Boolean)
    .join(' ');
}

/** Tells two colleagues of the same name apart, as the birth date does with patients. */
export function staffRole({ roleId, roleName }: ChatParticipant): string | undefined {
  return Number(roleId) === AppConstants.roleId.patient ? undefined : roleName;
}

/** For somebody who acts for a patient, the birth date and the record number are the patient's. */
export function participantDetails(user: ChatParticipant): ParticipantDetail[] {
  const isContact = user.roleName === AppConstants.alternateContact;
  const identity = (user.caregiver_userid && user.caregiver_identityvalue) || user.IdentityValue;
  // Dialling needs digits and the plus sign only: '+1 212' is shown as written but links to
  // tel:+1212.
  const number = user.mobile?.replace(/[^\d+]/g, '');
  const all = [
    {
      icon: 'people-outline',
      label: 'LABELS.PARTICIPANT_RELATION',
      text: isContact && user.relation,
    },
    {
      icon: 'call-outline',
      label: 'LABELS.PARTICIPANT_MOBILE',
      text: user.mobile,
      link: number ? `tel:${number}` : undefined,
    },
    {
      icon: 'calendar-outline',
      label: 'LABELS.PARTICIPANT_BIRTH_DATE',
      text: user.dob && formatCalendarDay(user.caregiver_dob || user.dob),
    },
    { icon: 'id-card-outline', label: 'GENERAL.MRN', text: identity },
  ];
  // Drops entries without a text and turns the rest into strings, keeping the order above.
  return all.flatMap((one) => (one.text ? [{ ...one, text: String(one.text) }] : []));
}
