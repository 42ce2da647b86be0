/*
 * Decides what can be done with an alternate contact and what is sent and recorded when its status
 * changes. The list page takes its swipe buttons from here and words its question with labelOf.
 * The confirmed action then goes to statusChange for the request and, after a successful save, to
 * statusActivity for the log.
 */
import type { Activity } from '../../core/activity/activity-service';
import { setActivityDescription } from '../../core/helpers/fill-template';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isTrueValue } from '../../core/helpers/blank';
import { RowActionButton, RowActionButtons } from '../../shared-ui/row-actions/row-action-buttons';
import type { AlternateContact, ContactStatusChange } from './alternate-contact.records';

const statuses = AppConstants.alternateContactStatus;

/** A status is named after the action that it offers, so each of the pair leads to the other's. */
const statusAfter = {
  [AppConstants.activate]: statuses.inActivate,
  [AppConstants.inActivate]: statuses.activate,
  [AppConstants.delete]: statuses.delete,
};

/**
 * Taken from the keys of the table, so an action belongs here only if it has a status to lead to;
 * invite has none.
 */
export type StatusAction = keyof typeof statusAfter;

/** What the button of an action says. */
export function labelOf(action: string): string {
  const { activate, inactivate, delete: remove, invite } = RowActionButtons;
  // The action must be one of these four. For another one find returns undefined, and reading its
  // label throws.
  return [activate, inactivate, remove, invite].find((one) => one.action === action)!.label;
}

/** The buttons behind the swipe of a contact's row. */
export function showAlternateContactSwipeButton(contact: AlternateContact): RowActionButton[] {
  // With status 1 the inactivate button shows, and using it sends 2; with status 2 the activate
  // button shows and sends 1.
  const status = Number(contact.status);
  return [
    { ...RowActionButtons.inactivate, show: status === statuses.inActivate },
    { ...RowActionButtons.activate, show: status === statuses.activate },
    { ...RowActionButtons.delete, show: status !== statuses.delete },
    { ...RowActionButtons.invite, show: isTrueValue(contact.isVirtual) },
  ].filter(({ show }) => show);
}

export function statusChange(contact: AlternateContact, action: StatusAction): ContactStatusChange {
  // In a row with another role the contact is identified by patientId, so sending userId there
  // would name the wrong person.
  const isContactRole = contact.roleName === AppConstants.roleName.alternateContact;
  return {
    contactId: Number(isContactRole ? contact.userId : contact.patientId),
    patientId: contact.patientId,
    status: statusAfter[action],
    action: AppConstants.statusUpdate,
  };
}

export function statusActivity({ email }: AlternateContact, action: StatusAction): Activity {
  const data = { email, action };
  // A deletion has a fixed name, while the name of another change is built from its action. Both
  // record the contact's email and the action.
  return action === AppConstants.delete
    ? {
        type: ActivityNames.deleteAlternateContactType,
        name: ActivityNames.deleteAlternateContact,
        des: { data, desConstant: ActivityNames.alternateContactsDeleteDes },
      }
    : {
        type: ActivityNames.changeStatus,
        name: setActivityDescription({ action }, ActivityNames.alternateContactStatusChange),
        des: { data, desConstant: ActivityNames.alternateContactstatusChangeDes },
      };
}
